#include "engine/2d/drawing/MotionStreak.h"

#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/TextureProgram.h"

namespace cc {

MotionStreak* MotionStreak::create(
    float fade, float minSeg, float stroke, const Color3B& color, const std::string& path)
{
    return cc::create<MotionStreak>(
        [&](MotionStreak& streak) { return streak.initWithFade(fade, minSeg, stroke, color, path); });
}

MotionStreak* MotionStreak::create(float fade, float minSeg, float stroke, const Color3B& color, Texture2D* texture)
{
    return cc::create<MotionStreak>(
        [&](MotionStreak& streak) { return streak.initWithFade(fade, minSeg, stroke, color, texture); });
}

bool MotionStreak::initWithFade(float fade, float minSeg, float stroke, const Color3B& color, const std::string& path)
{
    return initWithFade(fade, minSeg, stroke, color, TextureCache::getInstance()->addImage(path));
}

bool MotionStreak::initWithFade(float fade, float minSeg, float stroke, const Color3B& color, Texture2D* texture)
{
    ignoreAnchorPointForPosition(true);
    reset();
    _startingPositionInitialized = false;
    _positionR = Vec2::ZERO;
    _fastMode = true;
    _stroke = stroke;
    if (minSeg == -1) minSeg = stroke / 5;
    _minSeg = minSeg * minSeg;

    constexpr float shortest = 1 / 60.0f, longest = 600;
    fade = fade > shortest ? std::min(fade, longest) : shortest;
    _fadeDelta = 1 / fade;
    _maxPoints = std::size_t(fade * 60) + 2;
    _points.reserve(_maxPoints);
    _looks.reserve(_maxPoints);
    _vertices.reserve(2 * _maxPoints);
    _quads.reserve(_maxPoints);

    setTexture(texture);
    setColor(color);
    return true;
}

void MotionStreak::setTexture(Texture2D* texture)
{
    if (!texture || texture == _texture) return;
    useProgramFor(texture, _texture, *this);
    _texture = texture;
    updateBlendFunc(texture);
}

void MotionStreak::setPosition(const Vec2& position)
{
    _startingPositionInitialized = true;
    _positionR = position;
}

void MotionStreak::tintWithColor(const Color3B& color)
{
    setColor(color);
    for (Look& look : _looks) look.color = color;
}

void MotionStreak::reset()
{
    _points.clear();
    _looks.clear();
    _vertices.clear();
}

void MotionStreak::onEnter()
{
    Node::onEnter();
    reset();            // starts a new ribbon, instead of one from the last position in another scene
    scheduleUpdate();   // in onEnter, because a scene that ends unschedules it
}

void MotionStreak::update(float delta)
{
    Node::update(delta);
    if (!_startingPositionInitialized) return;
    fadePoints(delta);
    addPoint();
    if (!_fastMode) ccVertexLineToPolygon(_points, _stroke, _vertices, 0, _points.size());
}

void MotionStreak::fadePoints(float delta)
{
    for (Look& look : _looks) look.state -= delta * _fadeDelta;
    const auto isVisible = [](const Look& look) { return look.state > 0; };
    const auto faded =
        std::find_if(_looks.begin(), _looks.end(), isVisible) - _looks.begin();   // the oldest fade first
    _looks.erase(_looks.begin(), _looks.begin() + faded);
    _points.erase(_points.begin(), _points.begin() + faded);
    _vertices.erase(_vertices.begin(), _vertices.begin() + 2 * faded);
}

void MotionStreak::addPoint()
{
    const auto count = _points.size();
    const auto isNear = [this](const Vec2& point, float limit) {
        const Vec2 offset = _positionR - point;
        return offset.dot(offset) < limit;
    };
    if (count == _maxPoints || (count > 0 && isNear(_points[count - 1], _minSeg)) ||
        (count > 1 && isNear(_points[count - 2], 2 * _minSeg)))
        return;

    _points.push_back(_positionR);
    _looks.push_back({1, _displayedColor});
    _vertices.resize(2 * _points.size());
    if (!_fastMode || count == 0) return;
    // A single point has no direction. So the second point adds the vertices of the first one, too.
    const auto first = count == 1 ? 0 : count;
    ccVertexLineToPolygon(_points, _stroke, _vertices, first, _points.size() - first);
}

void MotionStreak::draw(Renderer* renderer, const Mat4& transform, bool)
{
    if (!_texture || _points.size() < 2) return;
    // Games that set a blend function themselves expect colours that aren't premultiplied.
    const bool premultiplies = !_blendFuncSet && _texture->hasPremultipliedAlpha();
    const auto vertex = [&](std::size_t i) {
        const Look& look = _looks[i / 2];
        const Color4B color(look.color, std::uint8_t(look.state * _displayedOpacity));
        return V3F_C4B_T2F{{_vertices[i].x, _vertices[i].y, 0}, premultiplies ? premultiplied(color) : color,
            {float(i % 2), float(i / 2) / _points.size()}};
    };
    _quads.clear();
    for (std::size_t i = 0; i + 3 < _vertices.size(); i += 2)
        _quads.push_back({vertex(i), vertex(i + 1), vertex(i + 2), vertex(i + 3)});
    renderer->addCommand(QuadCommand{
        .globalOrder = _globalZOrder,
        .texture = _texture,
        .glProgramState = _glProgramState,
        .blendFunc = _blendFunc,
        .quads = _quads,
        .modelView = transform,
    });
}

}
