#pragma once

#include "engine/3d/core/Math.h"

#include <string_view>

namespace H3D {

/// From 0 to below 1. The numbers are the same in every run, and leave those of the scripts alone.
float randomFraction();

/// The space in which an emitter's particles are born. It lies along the axes of the world.
struct EmitterType {
    enum Shape { Ellipsoid, Point, Cube, Sphere, Circle };

    static Shape shapeOf(int number);   // a point for those that are none
    static Shape shapeOf(std::string_view name);

    Vec3f pickOffset() const;

    Shape shape = Ellipsoid;
    Vec3f axes{};    // of the ellipsoid
    Vec3f edges{};   // of the cube
    float radius = 0;
};

}
