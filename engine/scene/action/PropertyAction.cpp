#include "engine/scene/action/PropertyAction.h"

#include "engine/scene/action/Shake3D.h"
#include "engine/scene/sprite/ProgressTimer.h"

#include <algorithm>
#include <cmath>

namespace cc {

namespace {

template<class... N> std::array<float, 3> numbers(N... n) { return {float(n)...}; }
std::uint8_t byte(float number) { return std::uint8_t(std::lround(std::clamp(number, 0.0f, 255.0f))); }

std::array<float, 3> getScale(const Node& node)
{
    const Vec2 scale = Shake3D::getOwnScale(node);
    return numbers(scale.x, scale.y, node.getScaleZ());
}

void setScaleXY(Node& node, const std::array<float, 3>& n) { Shake3D::setOwnScale(node, {n[0], n[1]}); }

void setScale(Node& node, const std::array<float, 3>& n)
{
    setScaleXY(node, n);
    node.setScaleZ(n[2]);
}

float percentageOf(const Node& node)
{
    auto* timer = dynamic_cast<const ProgressTimer*>(&node);
    return timer ? timer->getPercentage() : 0;
}

}

const PropertyAction::Property PropertyAction::scale{getScale, setScale};
const PropertyAction::Property PropertyAction::scaleXY{getScale, setScaleXY};
const PropertyAction::Property PropertyAction::skew{
    [](const Node& node) { return numbers(node.getSkewX(), node.getSkewY()); },
    [](Node& node, const Numbers& n) {
        node.setSkewX(n[0]);
        node.setSkewY(n[1]);
    }};
const PropertyAction::Property PropertyAction::rotation{
    [](const Node& node) { return numbers(node.getRotationSkewX(), node.getRotationSkewY()); },
    [](Node& node, const Numbers& n) {
        if (n[0] == n[1]) return node.setRotation(n[0]);   // setRotation also rotates the physics body
        node.setRotationSkewX(n[0]);
        node.setRotationSkewY(n[1]);
    }};
const PropertyAction::Property PropertyAction::rotation3D{
    [](const Node& node) { return numbers(node.getRotation3D().x, node.getRotation3D().y, node.getRotation3D().z); },
    [](Node& node, const Numbers& n) { node.setRotation3D(Vec3(n[0], n[1], n[2])); }};
const PropertyAction::Property PropertyAction::opacity{[](const Node& node) { return numbers(node.getOpacity()); },
    [](Node& node, const Numbers& n) { node.setOpacity(byte(n[0])); }};
const PropertyAction::Property PropertyAction::color{
    [](const Node& node) { return numbers(node.getColor().r, node.getColor().g, node.getColor().b); },
    [](Node& node, const Numbers& n) { node.setColor(Color3B(byte(n[0]), byte(n[1]), byte(n[2]))); }};
const PropertyAction::Property PropertyAction::percentage{[](const Node& node) { return numbers(percentageOf(node)); },
    [](Node& node, const Numbers& n) {
        if (auto* timer = dynamic_cast<ProgressTimer*>(&node)) timer->setPercentage(n[0]);
    }};

PropertyAction* PropertyAction::reverse() const
{
    const bool leadsToZero = _kind == times && std::ranges::count(_given, 0);
    if (_kind == to || leadsToZero) return nullptr;
    auto* back = clone();
    for (float& number : back->_given) number = _kind == by ? -number : 1 / number;
    return back;
}

void PropertyAction::startWithTarget(Node* target)
{
    ActionInterval::startWithTarget(target);
    _start = _property->get(*target);
    for (std::size_t i = 0; i < _start.size(); ++i)
        _end[i] = _kind == to ? _given[i] : _kind == by ? _start[i] + _given[i] : _start[i] * _given[i];
}

void PropertyAction::update(float time)
{
    Numbers now;
    for (std::size_t i = 0; i < now.size(); ++i) now[i] = _start[i] * (1 - time) + _end[i] * time;   // exact at the end
    _property->set(*_target, now);
}

ScaleTo* ScaleTo::create(float duration, float factor) { return create(duration, factor, factor, factor); }
ScaleTo* ScaleTo::create(float duration, float scaleX, float scaleY)
{
    return autoreleased<ScaleTo>(duration, scaleXY, to, Numbers{scaleX, scaleY});
}
ScaleTo* ScaleTo::create(float duration, float scaleX, float scaleY, float scaleZ)
{
    return autoreleased<ScaleTo>(duration, scale, to, Numbers{scaleX, scaleY, scaleZ});
}

ScaleBy* ScaleBy::create(float duration, float factor) { return create(duration, factor, factor, factor); }
ScaleBy* ScaleBy::create(float duration, float scaleX, float scaleY)
{
    return autoreleased<ScaleBy>(duration, scaleXY, times, Numbers{scaleX, scaleY, 1});
}
ScaleBy* ScaleBy::create(float duration, float scaleX, float scaleY, float scaleZ)
{
    return autoreleased<ScaleBy>(duration, scale, times, Numbers{scaleX, scaleY, scaleZ});
}

SkewTo* SkewTo::create(float duration, float skewX, float skewY)
{
    return autoreleased<SkewTo>(duration, skew, to, Numbers{skewX, skewY});
}

SkewBy* SkewBy::create(float duration, float skewX, float skewY)
{
    return autoreleased<SkewBy>(duration, skew, by, Numbers{skewX, skewY});
}

RotateTo* RotateTo::create(float duration, float angle) { return create(duration, angle, angle); }
RotateTo* RotateTo::create(float duration, float angleX, float angleY)
{
    return autoreleased<RotateTo>(duration, rotation, to, Numbers{angleX, angleY});
}

void RotateTo::startWithTarget(Node* target)
{
    PropertyAction::startWithTarget(target);
    for (std::size_t i = 0; i < _start.size(); ++i) _start[i] = _end[i] - std::remainder(_end[i] - _start[i], 360.0f);
}

RotateBy* RotateBy::create(float duration, float angle) { return create(duration, angle, angle); }
RotateBy* RotateBy::create(float duration, float angleX, float angleY)
{
    return autoreleased<RotateBy>(duration, rotation, by, Numbers{angleX, angleY});
}
RotateBy* RotateBy::create(float duration, const Vec3& angles)
{
    return autoreleased<RotateBy>(duration, rotation3D, by, Numbers{angles.x, angles.y, angles.z});
}

void RotateBy::startWithTarget(Node* target)
{
    PropertyAction::startWithTarget(target);
    if (target->holdsBodies()) return;   // gears and other joints compare the angles of two bodies
    constexpr float limit = 4e6f;        // floats have steps of 1/4 degree there
    for (std::size_t i = 0; i < _start.size(); ++i) {
        if (std::fabs(_start[i]) < limit) continue;
        _start[i] = std::fmod(_start[i], 360.0f);
        _end[i] = _start[i] + _given[i];
    }
}

void FadeTo::startWithTarget(Node* target)
{
    PropertyAction::startWithTarget(target);
    if (_wanted) {
        const auto before = _wanted->ofNodes.find(target);
        // The entry may belong to a destroyed node with the same address.
        const bool isKnown = before != _wanted->ofNodes.end() && before->second.first.get();
        if (isKnown) _end = before->second.second;
    }
    auto& [ofNodes, tidySize] = *_before;
    ofNodes.insert_or_assign(target, std::pair(WeakPtr(target), _start));
    if (ofNodes.size() < tidySize) return;
    std::erase_if(ofNodes, [](const auto& entry) { return !entry.second.first.get(); });
    tidySize = 2 * ofNodes.size() + 16;
}

TintTo* TintTo::create(float duration, std::uint8_t red, std::uint8_t green, std::uint8_t blue)
{
    return autoreleased<TintTo>(duration, color, to, Numbers{float(red), float(green), float(blue)});
}

TintBy* TintBy::create(float duration, std::int16_t red, std::int16_t green, std::int16_t blue)
{
    return autoreleased<TintBy>(duration, color, by, Numbers{float(red), float(green), float(blue)});
}

ProgressTo* ProgressTo::create(float duration, float percentage)
{
    return autoreleased<ProgressTo>(duration, PropertyAction::percentage, to, Numbers{percentage});
}

ProgressFromTo* ProgressFromTo::create(float duration, float from, float to)
{
    return autoreleased<ProgressFromTo>(duration, from, to);
}

void ProgressFromTo::startWithTarget(Node* target)
{
    PropertyAction::startWithTarget(target);
    _start = {_from};
}

}
