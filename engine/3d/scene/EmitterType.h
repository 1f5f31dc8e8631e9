#pragma once

#include "engine/3d/core/Math.h"

#include <string_view>

namespace H3D {

/// A random number from 0 to below 1. The sequence is the same in each run, and independent of that of the scripts.
float randomFraction();

/// The space in which an emitter's particles are born. It is aligned to the axes of the world.
struct EmitterType {
    enum Shape { Ellipsoid, Point, Cube, Sphere, Circle };

    static Shape shapeOf(int number);   // Point for an unknown number
    static Shape shapeOf(std::string_view name);

    Vec3f pickOffset() const;

    Shape shape = Ellipsoid;
    Vec3f axes{};    // of the ellipsoid
    Vec3f edges{};   // of the cube
    float radius = 0;
};

}
