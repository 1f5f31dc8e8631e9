#pragma once

#include "engine/action/Action.h"
#include "engine/action/Running.h"

#include <memory>

namespace cc {

/// Swings its target by (dx, dy) to one side and the other, so many times, and lets it grow by some percent at each
/// turn. It adds to what other actions do, and leaves nothing behind, also when it is stopped. Scripts see the node where
/// it swings: if they place or scale it meanwhile, a parent of it should shake instead.
class Shake3D : public ActionInterval {
public:
    // For whatever else moves or scales a node over time: as it would be without its shakes.
    static Vec2 getOwnPosition(const Node& node);
    static Vec2 getOwnScale(const Node& node);
    static void setOwnPosition(Node& node, const Vec2& position);
    static void setOwnScale(Node& node, const Vec2& scale);

    static Shake3D* create(float duration, float dx, float dy, float zoom, int times)
    {
        return autoreleased<Shake3D>(duration, Vec2(dx, dy), zoom, times);
    }
    Shake3D(float duration, const Vec2& way, float zoom, int times) : _way(way), _zoom(zoom), _times(times)
    {
        initWithDuration(duration);
    }
    Shake3D* clone() const override { return autoreleased<Shake3D>(*this); }
    Shake3D* reverse() const override { return autoreleased<Shake3D>(getDuration(), -_way, _zoom, _times); }
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override;

private:
    /// By how much a node is out of place, and larger than by itself.
    struct Sway {
        Vec2 way;
        float growth = 1;
    };
    /// What the shakes of one node share: where it would be without them, and what they have made of that.
    struct Rest {
        Vec2 position, scale;
        Sway sway;

        Vec2 shownPosition() const { return position + sway.way; }
        Vec2 shownScale() const { return scale * sway.growth; }
    };
    static Rest* restOf(const Node& node);   // null for one that doesn't shake
    void show();

    Vec2 _way;
    float _zoom;
    int _times;
    Sway _sway;   // its own part
    std::shared_ptr<Rest> _rest;
    Running<Shake3D> _running;
};

}
