#include "engine/scene/node/LayerGradient.h"

#include "engine/base/StringUtils.h"

namespace cc {

LayerGradient* LayerGradient::create(const Color4B& start, const Color4B& end, const Vec2& vector)
{
    return cc::create<LayerGradient>([&](LayerGradient& layer) { return layer.initWithColor(start, end, vector); });
}

bool LayerGradient::init() { return initWithColor(Color4B::BLACK, Color4B::BLACK); }

bool LayerGradient::initWithColor(const Color4B& start, const Color4B& end, const Vec2& vector)
{
    _endColor = Color3B(end);
    _startOpacity = start.a;
    _endOpacity = end.a;
    _alongVector = vector;
    _compressedInterpolation = true;
    return LayerColor::initWithColor(Color4B(Color3B(start)));
}

std::string LayerGradient::getDescription() const { return StringUtils::format("<LayerGradient | Tag = %d>", _tag); }

void LayerGradient::setEndColor(const Color3B& color)
{
    _endColor = color;
    updateColor();
}

void LayerGradient::setStartOpacity(std::uint8_t opacity)
{
    _startOpacity = opacity;
    updateColor();
}

void LayerGradient::setEndOpacity(std::uint8_t opacity)
{
    _endOpacity = opacity;
    updateColor();
}

void LayerGradient::setVector(const Vec2& vector)
{
    _alongVector = vector;
    updateColor();
}

void LayerGradient::setCompressedInterpolation(bool compressed)
{
    _compressedInterpolation = compressed;
    updateColor();
}

void LayerGradient::updateDisplayedColor(const Color3B& parentColor)
{
    _parentColor = parentColor;
    LayerColor::updateDisplayedColor(parentColor);
}

void LayerGradient::updateColor()
{
    LayerColor::updateColor();
    if (_alongVector == Vec2::ZERO) return;

    constexpr float diagonal = 1.4142135f;
    Vec2 along = _alongVector * (1 / _alongVector.length());
    if (_compressedInterpolation) along *= diagonal / (std::fabs(along.x) + std::fabs(along.y));

    const Color3B endColor = tinted(_endColor, _parentColor);
    const auto setCorner = [&](V3F_C4B_T2F& corner, float x, float y) {
        const float start = (diagonal - x * along.x - y * along.y) / (2 * diagonal);   // share of the start colour
        const auto mix = [&](int startValue, int endValue) {
            return std::uint8_t(std::lround(endValue + (startValue - endValue) * start));
        };
        corner.colors = {mix(_displayedColor.r, endColor.r), mix(_displayedColor.g, endColor.g),
            mix(_displayedColor.b, endColor.b),
            mix(_displayedOpacity * _startOpacity / 255, _displayedOpacity * _endOpacity / 255)};
    };
    setCorner(_quad.bl, -1, -1);
    setCorner(_quad.br, 1, -1);
    setCorner(_quad.tl, -1, 1);
    setCorner(_quad.tr, 1, 1);
}

}
