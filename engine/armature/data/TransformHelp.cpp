#include "engine/armature/data/TransformHelp.h"

#include <cmath>
#include <numbers>

namespace ccs::TransformHelp {

void nodeToMatrix(const Pose& pose, cc::AffineTransform& matrix)
{
    const float sinX = std::sin(pose.skewX), cosX = std::cos(pose.skewX);
    const bool onlyTurns = pose.skewX == -pose.skewY;   // true for most bones, and saves a sine and a cosine
    const float sinY = onlyTurns ? -sinX : std::sin(pose.skewY), cosY = onlyTurns ? cosX : std::cos(pose.skewY);
    matrix = {pose.scaleX * cosY, pose.scaleX * sinY, pose.scaleY * sinX, pose.scaleY * cosX, pose.x, pose.y};
}

void nodeToMatrix(const Pose& pose, cc::Mat4& matrix)
{
    cc::AffineTransform flat;
    nodeToMatrix(pose, flat);
    cc::CGAffineToGL(flat, matrix.m);
}

void matrixToNode(const cc::AffineTransform& matrix, Pose& pose)
{
    pose.skewX = std::numbers::pi_v<float> / 2 - std::atan2(matrix.d, matrix.c);
    pose.skewY = std::atan2(matrix.b, matrix.a);
    pose.scaleX = std::hypot(matrix.a, matrix.b);
    pose.scaleY = std::hypot(matrix.c, matrix.d);
    pose.x = matrix.tx;
    pose.y = matrix.ty;
}

void matrixToNode(const cc::Mat4& matrix, Pose& pose)
{
    cc::AffineTransform flat;
    cc::GLToCGAffine(matrix.m, &flat);
    matrixToNode(flat, pose);
}

void transformFromParent(Pose& pose, const Pose& parent)
{
    cc::AffineTransform own, above;
    nodeToMatrix(pose, own);
    nodeToMatrix(parent, above);
    matrixToNode(cc::AffineTransformConcat(own, cc::AffineTransformInvert(above)), pose);
}

void nodeConcat(Pose& target, const Pose& source)
{
    for (auto field : {&Pose::x, &Pose::y, &Pose::skewX, &Pose::skewY, &Pose::scaleX, &Pose::scaleY})
        target.*field += source.*field;
}

}
