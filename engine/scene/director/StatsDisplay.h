#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/Vertex.h"

#include <array>
#include <string>
#include <vector>

namespace cc {

class Renderer;
class Texture2D;

/// Frame rate, draw calls and vertices in the lower left corner of the window.
class StatsDisplay {
public:
    StatsDisplay();
    ~StatsDisplay();
    void setPosition(const Vec2& origin, float pixelsPerPoint);
    /// `dt` is the step of this frame, and `secondsPerFrame` the time that the last frame took.
    void draw(Renderer& renderer, float dt, float secondsPerFrame);
    float getFrameRate() const { return _frameRate; }

private:
    enum Line { FRAME_RATE, DRAW_CALLS, VERTICES, LINES };   // from bottom to top

    void updateTexts(const Renderer& renderer, float dt, float secondsPerFrame);
    void addQuads(const std::string& text, Vec2 corner);

    std::array<std::string, LINES> _texts{"00.0", "000", "00000"};
    RefPtr<Texture2D> _texture;   // contains the characters
    std::vector<V3F_C4B_T2F_Quad> _quads;
    Vec2 _origin;
    float _scale = 1;
    unsigned _frames = 0;   // since the frame rate was last shown
    float _seconds = 0;
    float _frameRate = 0;
    std::ptrdiff_t _drawCalls = 0, _vertices = 0;
};

}
