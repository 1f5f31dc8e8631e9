#include "engine/scene/director/StatsDisplay.h"

#include "engine/base/Caches.h"
#include "engine/base/StringUtils.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/sprite/TextureCorners.h"

#include <cmath>

namespace cc {

namespace {

constexpr int glyphWidth = 5, glyphHeight = 7;
constexpr int cellWidth = 12, cellHeight = 22, pixelSize = 2;
constexpr char firstCharacter = ' ', lastCharacter = 'v';

/// The characters that the texts need, row by row, with one bit for each pixel.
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

/// A texture with a cell for each character from the first to the last. Most cells are empty.
RefPtr<Texture2D> createTexture()
{
    constexpr int width = cellWidth * (lastCharacter - firstCharacter + 1), channels = 2;   // brightness and alpha
    std::vector<std::uint8_t> pixels(width * cellHeight * channels);
    for (const auto& [character, rows] : glyphs)
        for (int y = 0; y < glyphHeight * pixelSize; ++y)
            for (int x = 0; x < glyphWidth * pixelSize; ++x) {
                const bool isInk = rows[y / pixelSize] >> (glyphWidth - 1 - x / pixelSize) & 1;
                const int column = (character - firstCharacter) * cellWidth + x;
                const int row = cellHeight - glyphHeight * pixelSize - 4 + y;
                std::fill_n(&pixels[(row * width + column) * channels], channels, isInk ? 255 : 0);
            }
    auto texture = makeRef<Texture2D>();
    texture->initWithData(pixels, PixelFormat::AI88, width, cellHeight);
    texture->setAliasTexParameters();
    return texture;
}

}

StatsDisplay::StatsDisplay() = default;

StatsDisplay::~StatsDisplay() = default;

void StatsDisplay::setPosition(const Vec2& origin, float pixelsPerPoint)
{
    _origin = origin;
    _scale = 1 / pixelsPerPoint;
}

void StatsDisplay::draw(Renderer& renderer, float dt, float secondsPerFrame)
{
    if (!_texture) {
        _texture = createTexture();
        caches::onEnd([this] { _texture = nullptr; });
    }
    updateTexts(renderer, dt, secondsPerFrame);
    _quads.clear();
    for (int i = 0; i < LINES; ++i) addQuads(_texts[i], _origin + Vec2(0, i * std::trunc(cellHeight * _scale)));
    renderer.addCommand(QuadCommand{
        .texture = _texture,
        .glProgramState = GLProgramState::getOrCreateWithGLProgramName(programNameFor(_texture, true)),
        .blendFunc = blendFor(_texture),
        .quads = _quads,
        .modelView = Mat4::IDENTITY,
    });
}

void StatsDisplay::updateTexts(const Renderer& renderer, float dt, float secondsPerFrame)
{
    ++_frames;
    _seconds += dt;
    if (_seconds > 0.1f) {
        _frameRate = _frames / _seconds;
        _frames = 0;
        _seconds = 0;
        _texts[FRAME_RATE] = StringUtils::format("%.1f / %.3f", _frameRate, secondsPerFrame);
    }
    const auto update = [](std::string& text, std::ptrdiff_t& shown, std::ptrdiff_t now, const char* format) {
        if (now == shown) return;
        shown = now;
        text = format + StringUtils::format("%6td", now);
    };
    update(_texts[DRAW_CALLS], _drawCalls, renderer.getDrawnBatches(), "GL calls:");
    update(_texts[VERTICES], _vertices, renderer.getDrawnVertices(), "GL verts:");
}

void StatsDisplay::addQuads(const std::string& text, Vec2 corner)
{
    constexpr Color4B color = Color4B::WHITE;
    const Size cell = Size(cellWidth, cellHeight) * _scale;
    for (const char character : text) {
        const TextureCorners image(*_texture, {Vec2((character - firstCharacter) * cell.width, 0), cell});
        const auto [left, bottom] = corner;
        const float right = left + cell.width, top = bottom + cell.height;
        _quads.push_back({
            {{left, top, 0}, color, image.tl},
            {{left, bottom, 0}, color, image.bl},
            {{right, top, 0}, color, image.tr},
            {{right, bottom, 0}, color, image.br},
        });
        corner.x = right;
    }
}

}
