#pragma once

#include "engine/scene/action/Action.h"
#include "engine/scene/action/Running.h"

#include <memory>

namespace cc {

/// Moves its target by (dx, dy) to both sides, `times` times, and enlarges it by `zoom` percent at each turning point.
/// Other actions on the node go on as usual, and nothing of the shake remains at its end. Meanwhile, the node's
/// position and scale include the shake: if scripts change these, let a parent shake instead.
class Shake3D : public ActionInterval {
public:
    // For other code that moves or scales a node over time: its position and scale without the shakes.
    static Vec2 getOwnPosition(const Node& node);
    static Vec2 getOwnScale(const Node& node);
    static void setOwnPosition(Node& node, const Vec2& position);
    static void setOwnScale(Node& node, const Vec2& scale);

    static Shake3D* create(float duration, float dx, float dy, float zoom, int times)
    {
        return autoreleased<Shake3D>(duration, Vec2(dx, dy), zoom, times);
    }
    Shake3D(float duration, const Vec2& offset, float zoom, int times) : _offset(offset), _zoom(zoom), _times(times)
    {
        initWithDuration(duration);
    }
    Shake3D* clone() const override { return autoreleased<Shake3D>(*this); }
    Shake3D* reverse() const override { return autoreleased<Shake3D>(getDuration(), -_offset, _zoom, _times); }
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override;

private:
    /// How far a node is moved and how much it is enlarged.
    struct Sway {
        Vec2 offset;
        float growth = 1;
    };
    /// Shared by all shakes of a node: its own position and scale, and the sum of the shakes.
    struct Rest {
        Vec2 position, scale;
        Sway sway;

        Vec2 shownPosition() const { return position + sway.offset; }
        Vec2 shownScale() const { return scale * sway.growth; }
    };
    static Rest* restOf(const Node& node);   // null if the node doesn't shake
    void show();

    Vec2 _offset;
    float _zoom;
    int _times;
    Sway _sway;   // this action's share of the movement
    std::shared_ptr<Rest> _rest;
    Running<Shake3D> _running;
};

}
