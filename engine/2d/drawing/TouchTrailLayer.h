#pragma once

#include "engine/scene/node/Layer.h"

#include <map>

namespace cc {

class Blade;

/// Draws a ribbon behind a finger on the screen, or behind each finger after `setMultipleEnabled(true)`. Hide the layer
/// to stop it. To get its touches as well, call `registerScriptTouchHandler(handler, true)` and `setTouchEnabled(true)`.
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

    void onExit() override;

private:
    void startTrails(Touches touches, Event* event);
    void begin(Touch* touch);
    void extendTrails(Touches touches, Event*);
    void finishTrails(Touches touches, Event*);

    std::string _textureFile;
    Style _style{};
    bool _multipleEnabled = false;
    std::map<int, RefPtr<Blade>> _blades;   // by the IDs of the touches
};

}
