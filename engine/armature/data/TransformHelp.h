#pragma once

#include "engine/armature/data/BaseData.h"
#include "engine/math/Geometry.h"

/// Converts between poses and matrices. Doesn't change the colour or the Z order of a pose.
namespace ccs::TransformHelp {

void nodeToMatrix(const Pose& pose, cc::AffineTransform& matrix);
void nodeToMatrix(const Pose& pose, cc::Mat4& matrix);
void matrixToNode(const cc::AffineTransform& matrix, Pose& pose);
void matrixToNode(const cc::Mat4& matrix, Pose& pose);

/// Makes a pose relative to another one in the same space.
void transformFromParent(Pose& pose, const Pose& parent);

/// Adds the position, skew and scale of `source` to those of `target`.
void nodeConcat(Pose& target, const Pose& source);

}
