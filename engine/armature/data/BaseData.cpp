#include "engine/armature/data/BaseData.h"

#include <numbers>

namespace ccs {

namespace {

constexpr float halfTurn = std::numbers::pi_v<float>, fullTurn = 2 * halfTurn;

float wrapAngle(float angle)
{
    return angle > halfTurn ? angle - fullTurn : angle < -halfTurn ? angle + fullTurn : angle;
}

}

void Pose::subtract(const Pose& from, const Pose& to, bool limit)
{
    for (auto field : {&Pose::x, &Pose::y, &Pose::skewX, &Pose::skewY, &Pose::scaleX, &Pose::scaleY})
        this->*field = to.*field - from.*field;

    colorUsed = colorUsed || from.colorUsed || to.colorUsed;
    for (auto channel : {&Pose::a, &Pose::r, &Pose::g, &Pose::b})
        this->*channel = colorUsed ? to.*channel - from.*channel : 0;

    if (limit) {
        skewX = wrapAngle(skewX);
        skewY = wrapAngle(skewY);
    }
    skewX += to.tweenRotate * fullTurn;
    skewY -= to.tweenRotate * fullTurn;
}

void BaseData::setColor(const cc::Color4B& color)
{
    r = color.r;
    g = color.g;
    b = color.b;
    a = color.a;
}

cc::Color4B BaseData::getColor() const { return cc::Color4B(r, g, b, a); }

}
