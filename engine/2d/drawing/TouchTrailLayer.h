#pragma once

#include "engine/2d/node/Layer.h"

#include <map>

namespace cc {

class Blade;

/// Draws a ribbon behind a finger, or behind each of them.
class TouchTrailLayer : public Layer {
public:
    struct Style {
        int maxPoints;      // of the way that the finger took
        float width;        // from the middle to an edge
        float stepTime;     // in which a ribbon loses its oldest point
        bool autoDim;       // otherwise it stays
        bool interpolate;   // makes more points for a quick finger
    };
    static TouchTrailLayer* create(const std::string& textureFile, int maxPoints = 50, float width = 5,
        float stepTime = 1 / 120.0f, bool autoDim = true, bool interpolate = true);
    TouchTrailLayer();
    ~TouchTrailLayer() override;
    using Layer::init;
    bool init(const std::string& textureFile, const Style& style);
    void setMultipleEnabled(bool enabled) { _multipleEnabled = enabled; }

    void onTouchesBegan(Touches touches, Event* event) override;
    void onTouchesMoved(Touches touches, Event* event) override;
    void onTouchesEnded(Touches touches, Event* event) override;
    void onTouchesCancelled(Touches touches, Event* event) override;
    void onExit() override;

private:
    void begin(Touch* touch);

    std::string _textureFile;
    Style _style{};
    bool _multipleEnabled = false;
    std::map<int, RefPtr<Blade>> _blades;   // of the fingers on the screen
};

}
