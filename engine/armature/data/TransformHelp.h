#pragma once

#include "engine/armature/data/BaseData.h"

/// Between poses and matrices. Colour and Z order stay as they are.
namespace ccs::TransformHelp {

void nodeToMatrix(const Pose& pose, cc::AffineTransform& matrix);
void nodeToMatrix(const Pose& pose, cc::Mat4& matrix);
void matrixToNode(const cc::AffineTransform& matrix, Pose& pose);
void matrixToNode(const cc::Mat4& matrix, Pose& pose);

/// Makes a pose relative to another one in the same space.
void transformFromParent(Pose& pose, const Pose& parent);

/// Adds places, skews and scales.
void nodeConcat(Pose& target, const Pose& source);

}
