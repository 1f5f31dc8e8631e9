#pragma once

#include "engine/math/Color.h"
#include "engine/renderer/texture/Texture2D.h"

#include <string>
#include <vector>

namespace cc {

class Renderer;

/// Frame rate, draw calls and vertices in the lower left corner of the window.
class StatsDisplay {
public:
    void setPlace(const Vec2& origin, float pixelsToAPoint);
    /// `dt` is the step of the frame, `secondsPerFrame` the time that the last one took to make.
    void draw(Renderer& renderer, float dt, float secondsPerFrame);
    float getFrameRate() const { return _frameRate; }

private:
    void updateTexts(const Renderer& renderer, float dt, float secondsPerFrame);
    void layOut();
    void addLine(const std::string& text, float y);

    Vec2 _origin;
    float _scale = 1;
    unsigned _frames = 0;   // since the frame rate was last shown
    float _seconds = 0;
    float _frameRate = 0;
    std::ptrdiff_t _drawCalls = 0, _vertices = 0;
    std::string _frameRateText = "00.0", _drawCallsText = "000", _verticesText = "00000";

    bool _dirty = true;
    RefPtr<Texture2D> _texture;
    std::vector<V3F_C4B_T2F_Quad> _quads;
};

}
