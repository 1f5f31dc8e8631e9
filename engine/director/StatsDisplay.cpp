#include "engine/director/StatsDisplay.h"

#include "engine/base/Text.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"

#include <cmath>

namespace cc {

namespace {

constexpr int glyphWidth = 5, glyphHeight = 7;

/// What the texts need, row by row, one bit a pixel.
constexpr struct {
    char character;
    std::uint8_t rows[glyphHeight];
} glyphs[] = {
    {'.', {0b00000, 0b00000, 0b00000, 0b00000, 0b00000, 0b01100, 0b01100}},
    {'/', {0b00001, 0b00001, 0b00010, 0b00100, 0b01000, 0b10000, 0b10000}},
    {'0', {0b01110, 0b10001, 0b10011, 0b10101, 0b11001, 0b10001, 0b01110}},
    {'1', {0b00100, 0b01100, 0b00100, 0b00100, 0b00100, 0b00100, 0b01110}},
    {'2', {0b01110, 0b10001, 0b00001, 0b00010, 0b00100, 0b01000, 0b11111}},
    {'3', {0b11111, 0b00010, 0b00100, 0b00010, 0b00001, 0b10001, 0b01110}},
    {'4', {0b00010, 0b00110, 0b01010, 0b10010, 0b11111, 0b00010, 0b00010}},
    {'5', {0b11111, 0b10000, 0b11110, 0b00001, 0b00001, 0b10001, 0b01110}},
    {'6', {0b00110, 0b01000, 0b10000, 0b11110, 0b10001, 0b10001, 0b01110}},
    {'7', {0b11111, 0b00001, 0b00010, 0b00100, 0b01000, 0b01000, 0b01000}},
    {'8', {0b01110, 0b10001, 0b10001, 0b01110, 0b10001, 0b10001, 0b01110}},
    {'9', {0b01110, 0b10001, 0b10001, 0b01111, 0b00001, 0b00010, 0b01100}},
    {':', {0b00000, 0b01100, 0b01100, 0b00000, 0b01100, 0b01100, 0b00000}},
    {'G', {0b01110, 0b10001, 0b10000, 0b10111, 0b10001, 0b10001, 0b01111}},
    {'L', {0b10000, 0b10000, 0b10000, 0b10000, 0b10000, 0b10000, 0b11111}},
    {'a', {0b00000, 0b00000, 0b01110, 0b00001, 0b01111, 0b10001, 0b01111}},
    {'c', {0b00000, 0b00000, 0b01110, 0b10000, 0b10000, 0b10001, 0b01110}},
    {'e', {0b00000, 0b00000, 0b01110, 0b10001, 0b11111, 0b10000, 0b01110}},
    {'l', {0b01100, 0b00100, 0b00100, 0b00100, 0b00100, 0b00100, 0b01110}},
    {'r', {0b00000, 0b00000, 0b10110, 0b11001, 0b10000, 0b10000, 0b10000}},
    {'s', {0b00000, 0b00000, 0b01110, 0b10000, 0b01110, 0b00001, 0b11110}},
    {'t', {0b01000, 0b01000, 0b11100, 0b01000, 0b01000, 0b01001, 0b00110}},
    {'v', {0b00000, 0b00000, 0b10001, 0b10001, 0b10001, 0b01010, 0b00100}},
};

RefPtr<Texture2D> createTexture()
{
    constexpr int width = glyphWidth * std::size(glyphs);
    std::vector<std::uint8_t> pixels;   // brightness and alpha
    for (int y = 0; y < glyphHeight; ++y)
        for (int x = 0; x < width; ++x)
            pixels.insert(pixels.end(), 2, glyphs[x / glyphWidth].rows[y] >> (4 - x % glyphWidth) & 1 ? 255 : 0);
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(pixels, PixelFormat::AI88, width, glyphHeight);
    texture->setAliasTexParameters();
    return texture;
}

}

void StatsDisplay::setPlace(const Vec2& origin, float pixelsToAPoint)
{
    _origin = origin;
    _scale = 1 / pixelsToAPoint;
    _dirty = true;
}

void StatsDisplay::draw(Renderer& renderer, float dt, float secondsPerFrame)
{
    updateTexts(renderer, dt, secondsPerFrame);
    if (!_texture) _texture = createTexture();
    if (std::exchange(_dirty, false)) layOut();
    renderer.addCommand(QuadCommand{
        .texture = _texture,
        .glProgramState =
            GLProgramState::getOrCreateWithGLProgramName(GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP),
        .blendFunc = BlendFunc::ALPHA_PREMULTIPLIED,
        .quads = _quads,
        .modelView = Mat4::IDENTITY,
    });
}

void StatsDisplay::updateTexts(const Renderer& renderer, float dt, float secondsPerFrame)
{
    ++_frames;
    _seconds += dt;
    if (_seconds > 0.1f) {
        _frameRate = std::exchange(_frames, 0) / std::exchange(_seconds, 0.0f);
        _frameRateText = StringUtils::format("%.1f / %.3f", _frameRate, secondsPerFrame);
        _dirty = true;
    }
    auto update = [this](std::ptrdiff_t& shown, std::ptrdiff_t now, std::string& text, const char* format) {
        if (std::exchange(shown, now) == now) return;
        text = format + StringUtils::format("%6td", now);
        _dirty = true;
    };
    update(_drawCalls, renderer.getDrawnBatches(), _drawCallsText, "GL calls:");
    update(_vertices, renderer.getDrawnVertices(), _verticesText, "GL verts:");
}

void StatsDisplay::layOut()
{
    const float lineHeight = std::trunc(22 * _scale);
    _quads.clear();
    addLine(_verticesText, 2 * lineHeight);
    addLine(_drawCallsText, lineHeight);
    addLine(_frameRateText, 0);
}

void StatsDisplay::addLine(const std::string& text, float y)
{
    constexpr float cellWidth = 12, pixelSize = 2, margin = 4;
    Vec2 corner = _origin + Vec2(0, y + margin * _scale);
    for (char character : text) {
        const auto glyph = std::ranges::find(glyphs, character, [](auto& glyph) { return glyph.character; });
        if (glyph != std::end(glyphs)) {
            const float left = float(glyph - glyphs) / std::size(glyphs), right = left + 1.0f / std::size(glyphs);
            const float x = corner.x, width = glyphWidth * pixelSize * _scale,
                        height = glyphHeight * pixelSize * _scale;
            auto vertex = [&](float x, float y, float u, float v) {
                return V3F_C4B_T2F{{x, y, 0}, Color4B::WHITE, {u, v}};
            };
            _quads.push_back({vertex(x, corner.y + height, left, 0), vertex(x, corner.y, left, 1),
                vertex(x + width, corner.y + height, right, 0), vertex(x + width, corner.y, right, 1)});
        }
        corner.x += cellWidth * _scale;
    }
}

}
