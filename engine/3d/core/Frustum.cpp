#include "engine/3d/core/Frustum.h"

#include <algorithm>

namespace H3D {

Plane::Plane(const Vec3f& p0, const Vec3f& p1, const Vec3f& p2)
    : normal(normalized(cross(p1 - p0, p2 - p0))), dist(-normal.dot(p0))
{}

Plane::Plane(float a, float b, float c, float d) : normal(normalized({a, b, c})), dist(d / Vec3f(a, b, c).length()) {}

void Frustum::buildViewFrustum(const Matrix4f& transMat, float fov, float aspect, float nearPlane, float farPlane)
{
    const float top = nearPlane * std::tan(fov / 2 * degreesToRadians), right = top * aspect;
    buildViewFrustum(transMat, -right, right, -top, top, nearPlane, farPlane);
}

void Frustum::buildViewFrustum(
    const Matrix4f& transMat, float left, float right, float bottom, float top, float nearPlane, float farPlane)
{
    placeCorners(transMat, {left, bottom, -nearPlane}, {right, top, -nearPlane}, -farPlane, farPlane / nearPlane);
    const auto& c = _corners;
    _planes = {{{_origin, c[3], c[0]}, {_origin, c[1], c[2]}, {_origin, c[0], c[1]}, {_origin, c[2], c[3]},
        {c[0], c[1], c[2]}, {c[5], c[4], c[7]}}};
}

void Frustum::buildViewFrustum(const Matrix4f& viewMat, const Matrix4f& projMat)
{
    const Matrix4f toClip = projMat * viewMat, fromClip = toClip.getInversed();
    for (int i = 0; i < 6; ++i) {
        const float sign = i % 2 ? -1 : 1;
        const auto term = [&](int column) { return -(toClip.m[4 * column + 3] + sign * toClip.m[4 * column + i / 2]); };
        _planes[i] = {term(0), term(1), term(2), term(3)};
    }
    placeCorners({}, {-1, -1, -1}, {1, 1, -1}, 1, 1);
    for (Vec3f& corner : _corners) {
        Vec4f point(corner.x, corner.y, corner.z, 1);
        fromClip.transformVector(&point);
        corner = Vec3f(point.x, point.y, point.z) * (1 / point.w);
    }
    _origin = translationOf(viewMat.getInversed());
}

void Frustum::buildBoxFrustum(
    const Matrix4f& transMat, float left, float right, float bottom, float top, float front, float back)
{
    placeCorners(transMat, {left, bottom, front}, {right, top, front}, back, 1);
    const auto& c = _corners;
    _planes = {{{c[0], c[3], c[7]}, {c[2], c[1], c[6]}, {c[0], c[4], c[5]}, {c[3], c[2], c[6]}, {c[0], c[1], c[2]},
        {c[4], c[7], c[6]}}};
}

bool Frustum::cullSphere(const Vec3f& position, float radius) const
{
    return std::ranges::any_of(_planes, [&](const Plane& plane) { return plane.distanceTo(position) > radius; });
}

bool Frustum::cullBox(const BoundingBox& box) const
{
    return std::ranges::any_of(_planes, [&](const Plane& plane) {
        const auto& [x, y, z] = plane.normal;
        const Vec3f innermost(
            (x <= 0 ? box.max : box.min).x, (y <= 0 ? box.max : box.min).y, (z <= 0 ? box.max : box.min).z);
        return plane.distanceTo(innermost) > 0;
    });
}

bool Frustum::cullFrustum(const Frustum& other) const
{
    return std::ranges::any_of(_planes, [&](const Plane& plane) {
        return std::ranges::none_of(other._corners, [&](const Vec3f& corner) { return plane.distanceTo(corner) < 0; });
    });
}

/// Computes the corners from two corners of the near face. The far face is at the depth `back`, and `growth` times as
/// large.
void Frustum::placeCorners(
    const Matrix4f& transMat, const Vec3f& lowerLeft, const Vec3f& upperRight, float back, float growth)
{
    const Vec3f face[] = {
        lowerLeft, {upperRight.x, lowerLeft.y, lowerLeft.z}, upperRight, {lowerLeft.x, upperRight.y, lowerLeft.z}};
    for (int i = 0; i < 4; ++i) {
        _corners[i] = transMat * face[i];
        _corners[i + 4] = transMat * Vec3f(face[i].x * growth, face[i].y * growth, back);
    }
    _origin = translationOf(transMat);
}

}
