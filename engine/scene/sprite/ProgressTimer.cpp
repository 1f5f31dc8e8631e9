#include "engine/scene/sprite/ProgressTimer.h"

#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/sprite/TextureProgram.h"

#include <array>
#include <limits>
#include <numbers>

namespace cc {

namespace {

/// The number of corners that the hand of a clock has passed, if it starts at the top and now points in this direction.
/// It ends either at the left or right side of the image, or at its bottom or top.
std::size_t countPassedCorners(const Vec2& direction, bool endsAtSide)
{
    if (endsAtSide) return direction.x > 0 ? 1 : 3;
    if (direction.y < 0) return 2;
    return direction.x < 0 ? 4 : 0;
}

}

ProgressTimer* ProgressTimer::create(Sprite* sprite)
{
    return cc::create<ProgressTimer>([=](ProgressTimer& timer) { return timer.initWithSprite(sprite); });
}

bool ProgressTimer::initWithSprite(Sprite* sprite)
{
    if (!sprite) return false;
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    _type = Type::RADIAL;
    _reverseDirection = false;
    _midpoint = {0.5f, 0.5f};
    _barChangeRate = {1, 1};
    _percentage = 0;
    setSprite(sprite);
    return true;
}

void ProgressTimer::setSprite(Sprite* sprite)
{
    if (!sprite || sprite == _sprite) return;
    useProgramFor(sprite->getTexture(), _sprite ? _sprite->getTexture() : nullptr, *this);
    _sprite = sprite;
    setContentSize(sprite->getContentSize());
}

void ProgressTimer::setMidpoint(const Vec2& midpoint)
{
    _midpoint = {std::clamp(midpoint.x, 0.f, 1.f), std::clamp(midpoint.y, 0.f, 1.f)};
}

// ---- shapes, in the unit square over the sprite: (0, 0) is its lower left corner, (1, 1) the upper right one

void ProgressTimer::addSlice()
{
    if (_percentage == 0) return;

    // Clockwise from the top. The opposite direction is computed as the mirror image.
    const float midX = _reverseDirection ? 1 - _midpoint.x : _midpoint.x;
    const Vec2 middle(midX, _midpoint.y), top(midX, 1);
    const float angle = 2 * std::numbers::pi_v<float> * _percentage / 100;
    const Vec2 direction(std::sin(angle), std::cos(angle));

    // Like the hand of a clock, a ray leads from the middle to one of the sides. The corners that it has passed belong
    // to the slice.
    const auto distance = [](float from, float along) {
        return along > 0 ? (1 - from) / along : along < 0 ? -from / along : std::numeric_limits<float>::max();
    };
    const float toSide = distance(middle.x, direction.x), toEnd = distance(middle.y, direction.y);
    Vec2 hit = middle + direction * std::min(toSide, toEnd);
    std::size_t corners = countPassedCorners(direction, toSide < toEnd);
    if (_percentage == 100) {
        hit = top;
        corners = 4;
    }

    std::array<Vec2, 6> rim{top, {1, 1}, {1, 0}, {0, 0}, {0, 1}};
    rim[corners + 1] = hit;
    for (std::size_t i = 0; i <= corners; i += 2)
        addQuad(rim[i], middle, rim[i + 1], rim[std::min(i + 2, corners + 1)]);
}

void ProgressTimer::addBar()
{
    const float alpha = _percentage / 100;
    const auto extent = [alpha](float middle, float rate) {
        const float length = 1 - rate + alpha * rate;
        float min = middle - length / 2, max = middle + length / 2;
        if (min < 0) {
            max -= min;
            min = 0;
        }
        if (max > 1) {
            min -= max - 1;
            max = 1;
        }
        return std::pair(min, max);
    };
    const auto [left, right] = extent(_midpoint.x, _barChangeRate.x);
    const auto [bottom, top] = extent(_midpoint.y, _barChangeRate.y);
    const auto addBox = [this](float left, float bottom, float right, float top) {
        if (left < right && bottom < top) addQuad({left, top}, {left, bottom}, {right, top}, {right, bottom});
    };
    if (!_reverseDirection) return addBox(left, bottom, right, top);
    addBox(0, 0, left, 1);
    addBox(right, 0, 1, 1);
    addBox(left, 0, right, bottom);
    addBox(left, top, right, 1);
}

void ProgressTimer::addQuad(const Vec2& tl, const Vec2& bl, const Vec2& tr, const Vec2& br)
{
    _quads.push_back({vertexAt(tl), vertexAt(bl), vertexAt(tr), vertexAt(br)});
}

V3F_C4B_T2F ProgressTimer::vertexAt(Vec2 alpha) const
{
    if (_type == Type::RADIAL && _reverseDirection) alpha.x = 1 - alpha.x;
    const V3F_C4B_T2F &bl = _sprite->getQuad().bl, &tr = _sprite->getQuad().tr;
    const auto mix = [](float from, float to, float alpha) { return from * (1 - alpha) + to * alpha; };
    const Vec2 inTexture = _sprite->isTextureRectRotated() ? Vec2(alpha.y, alpha.x) : alpha;
    return {{mix(bl.vertices.x, tr.vertices.x, alpha.x), mix(bl.vertices.y, tr.vertices.y, alpha.y), 0}, colorNow(),
        {mix(bl.texCoords.u, tr.texCoords.u, inTexture.x), mix(bl.texCoords.v, tr.texCoords.v, inTexture.y)}};
}

// ---- colour and opacity of the sprite

void ProgressTimer::setColor(const Color3B& color) { _sprite->setColor(color); }

const Color3B& ProgressTimer::getColor() const { return _sprite->getColor(); }

void ProgressTimer::setOpacity(std::uint8_t opacity) { _sprite->setOpacity(opacity); }

std::uint8_t ProgressTimer::getOpacity() const { return _sprite->getOpacity(); }

/// The sprite's colour and opacity, multiplied by those that the timer gets from its parents.
Color4B ProgressTimer::colorNow() const
{
    Color4B light(_displayedColor, _displayedOpacity);
    if (_sprite->isOpacityModifyRGB()) light = premultiplied(light);
    const Color4B& color = _sprite->getQuad().tl.colors;
    return Color4B(tinted(Color3B(color), Color3B(light)), color.a * light.a / 255);
}

void ProgressTimer::draw(Renderer* renderer, const Mat4& transform, bool)
{
    _quads.clear();
    if (_type == Type::RADIAL) addSlice();
    else if (_type == Type::BAR) addBar();
    if (_quads.empty()) return;
    renderer->addCommand(QuadCommand{
        .globalOrder = _globalZOrder,
        .texture = _sprite->getTexture(),
        .glProgramState = _glProgramState,
        .blendFunc = _sprite->getBlendFunc(),
        .quads = _quads,
        .modelView = transform,
    });
}

}
