#include "engine/3d/scene/EmitterType.h"

#include <algorithm>
#include <numbers>
#include <random>

namespace H3D {

/// The distribution isn't uniform: directions near the poles are more frequent.
static Vec3f pickDirection()
{
    const float theta = randomFraction() * 2 * std::numbers::pi, phi = randomFraction() * std::numbers::pi;
    return {std::sin(theta) * std::cos(phi), std::cos(theta), std::sin(theta) * std::sin(phi)};
}

float randomFraction()
{
    static std::minstd_rand generator;
    return (generator() >> 7) * 0x1p-24f;   // as many bits as a float holds
}

EmitterType::Shape EmitterType::shapeOf(int number)
{
    return number >= Ellipsoid && number <= Circle ? Shape(number) : Point;
}

EmitterType::Shape EmitterType::shapeOf(std::string_view name)
{
    constexpr std::string_view names[] = {
        "Emitter_Ellipsoid", "Emitter_Point", "Emitter_Cube", "Emitter_Sphere", "Emitter_Circle"};
    return shapeOf(std::ranges::find(names, name) - names);
}

Vec3f EmitterType::pickOffset() const
{
    switch (shape) {
    case Ellipsoid: {
        const auto [x, y, z] = pickDirection();
        return {axes.x * x * randomFraction(), axes.y * y * randomFraction(), axes.z * z * randomFraction()};
    }
    case Cube: {
        const auto along = [](float edge) { return edge * (randomFraction() - 0.5f); };
        return {along(edges.x), along(edges.y), along(edges.z)};
    }
    case Sphere: {
        const float distance = radius * randomFraction();
        return pickDirection() * distance;
    }
    case Circle: {
        const float distance = radius * randomFraction(), angle = randomFraction() * 2 * std::numbers::pi;
        return {distance * std::cos(angle), 0, distance * std::sin(angle)};
    }
    default: return {};
    }
}

}
