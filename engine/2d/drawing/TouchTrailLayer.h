#pragma once

#include "engine/scene/node/Layer.h"

#include <map>

namespace cc {

class Blade;

/// Draws a ribbon behind a finger on the screen, or behind each finger after `setMultipleEnabled(true)`.
class TouchTrailLayer : public Layer {
public:
    struct Style {
        int maxPoints;      // length of the ribbon, in points of the finger's path
        float width;        // from the middle of the ribbon to its edge
        float stepTime;     // in seconds; the ribbon of a resting finger loses its oldest point at each step
        bool autoDim;       // whether ribbons become shorter; otherwise they stay
        bool interpolate;   // adds points where a fast finger leaves gaps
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
    std::map<int, RefPtr<Blade>> _blades;   // by the IDs of the touches
};

}
