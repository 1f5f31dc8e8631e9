#pragma once

#include "engine/3d/core/BoundingBox.h"

#include <array>

namespace H3D {

struct Plane {
    Vec3f normal;   // of length 1
    float dist = 0;

    Plane() = default;
    Plane(const Vec3f& p0, const Vec3f& p1, const Vec3f& p2);   // the front is where the points are counter-clockwise
    Plane(float a, float b, float c, float d);

    float distanceTo(const Vec3f& point) const { return normal.dot(point) + dist; }   // negative behind the plane
};

/// The volume that a camera sees or a light reaches, enclosed by six planes. The `cull` functions return true if an
/// object is completely outside. Near an edge, they may return false for such an object.
class Frustum {
public:
    /// The field of view is the vertical one, in degrees.
    void buildViewFrustum(const Matrix4f& transMat, float fov, float aspect, float nearPlane, float farPlane);
    void buildViewFrustum(
        const Matrix4f& transMat, float left, float right, float bottom, float top, float nearPlane, float farPlane);
    void buildViewFrustum(const Matrix4f& viewMat, const Matrix4f& projMat);
    void buildBoxFrustum(
        const Matrix4f& transMat, float left, float right, float bottom, float top, float front, float back);

    bool cullSphere(const Vec3f& position, float radius) const;
    bool cullBox(const BoundingBox& box) const;
    bool cullFrustum(const Frustum& other) const;

    BoundingBox calcAABB() const { return BoundingBox::around(_corners); }

private:
    void placeCorners(
        const Matrix4f& transMat, const Vec3f& lowerLeft, const Vec3f& upperRight, float back, float growth);

    std::array<Plane, 6> _planes;    // with the normals pointing outwards
    std::array<Vec3f, 8> _corners;   // the near face, then the far one; counter-clockwise from the lower left
    Vec3f _origin;
};

}
