#include "engine/2d/grid/Grid3DEffects.h"

#include "engine/math/View.h"

#include <algorithm>

namespace cc {

namespace {

constexpr float pi = std::numbers::pi_v<float>;
constexpr float waveNumber = 0.01f;   // in radians per point

const Size& window() { return View::size; }

/// Where a point at this distance from the axis is after a fraction of half a turn: x is its distance from the axis in
/// the plane of the window, y its depth. The depth is halved, or a side of the window would reach the camera.
Vec2 turned(float distance, float time) { return {distance * std::cos(pi * time), distance / 2 * std::sin(pi * time)}; }

}

Vec3 Waves3D::place(int, int, const Vec3& corner, float time)
{
    return {corner.x, corner.y, corner.z + swing(time, waveNumber * (corner.x + corner.y))};
}

Vec3 Liquid::place(int x, int y, const Vec3& corner, float time)
{
    const Size& size = getGrid()->getGridSize();
    if (x == 0 || y == 0 || x == size.width || y == size.height) return corner;
    return {corner.x + swing(time, waveNumber * corner.x), corner.y + swing(time, waveNumber * corner.y), corner.z};
}

Vec3 Waves::place(int, int, const Vec3& corner, float time)
{
    const float x = _vertical ? swing(time, waveNumber * corner.y) : 0;
    const float y = _horizontal ? swing(time, waveNumber * corner.x) : 0;
    return {corner.x + x, corner.y + y, corner.z};
}

Vec3 Ripple3D::place(int, int, const Vec3& corner, float time)
{
    const float distance = getPosition().distance({corner.x, corner.y});
    if (distance >= _radius) return corner;
    const float strength = 1 - distance / _radius;
    return {corner.x, corner.y, corner.z + swing(time, -5 * waveNumber * distance) * strength * strength};
}

Vec3 Twirl::place(int, int, const Vec3& corner, float time)
{
    const Vec2 position(corner.x, corner.y);
    const float radius = Vec2(window().width, window().height).length() / 2;
    const float strength = std::max(0.0f, 1 - getPosition().distance(position) / radius);
    const Vec2 turned = position.rotateByAngle(getPosition(), swing(time, 0) * strength * strength);
    return {turned.x, turned.y, corner.z};
}

Vec3 Lens3D::place(int, int, const Vec3& corner, float)
{
    const Vec2 offset = Vec2(corner.x, corner.y) - getPosition();
    const float distance = offset.length() / _radius;
    if (distance == 0 || distance >= 1) return corner;
    const float power = 1 + std::max(0.0f, _lensEffect);
    const float strength = std::pow(distance, _concave ? power : 1 / power) / distance;
    return {getPosition().x + offset.x * strength, getPosition().y + offset.y * strength, corner.z};
}

Vec3 FlipX3D::place(int, int, const Vec3& corner, float time)
{
    const float middle = window().width / 2;
    const Vec2 now = turned(corner.x - middle, time);
    return {middle + now.x, corner.y, corner.z + now.y};
}

Vec3 FlipY3D::place(int, int, const Vec3& corner, float time)
{
    const float middle = window().height / 2;
    const Vec2 now = turned(corner.y - middle, time);
    return {corner.x, middle + now.x, corner.z + now.y};
}

/// Rolls the page up around a cylinder that moves across it. The part behind the cylinder lies on top of the page.
Vec3 PageTurn3D::place(int, int, const Vec3& corner, float time)
{
    constexpr Vec2 direction{0.95f, -0.31f};   // to the corner that is turned first
    const float radius = window().width / 16;
    const float first = direction.x * window().width, last = direction.y * window().height - radius;
    const float cylinder = first + (last - first) * time;   // its position in this direction
    const float beyond = corner.x * direction.x + corner.y * direction.y - cylinder;
    if (beyond <= 0) return corner;
    const bool hasTurned = beyond > pi * radius;
    const float angle = beyond / radius;
    const float now = hasTurned ? pi * radius - beyond : radius * std::sin(angle);
    const float height = hasTurned ? 2 * radius : radius * (1 - std::cos(angle));
    return {corner.x + direction.x * (now - beyond), corner.y + direction.y * (now - beyond), corner.z + height};
}

}
