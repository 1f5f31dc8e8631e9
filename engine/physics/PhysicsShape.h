#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Geometry.h"

#include <limits>
#include <span>
#include <vector>

struct cpShape;

namespace cc {

class PhysicsBody;

inline constexpr float PHYSICS_INFINITY = std::numeric_limits<float>::infinity();

struct PhysicsMaterial {
    float density = 0, restitution = 0, friction = 0;
    bool operator==(const PhysicsMaterial&) const = default;
};
inline constexpr PhysicsMaterial PHYSICSSHAPE_MATERIAL_DEFAULT{0, 0.5f, 0.5f};

/// The base class of shapes and bodies, with their collision filter. That of a body applies to all its shapes. Two
/// shapes collide if the collision mask of each contains a category of the other. Listeners are called for them if the
/// same is true for their contact test masks. Shapes in the same group ignore the collision masks: they always collide
/// if the group is positive, and never if it is negative.
class PhysicsObject : public Ref {
public:
    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }
    int getCategoryBitmask() const { return _categoryBitmask; }
    void setCategoryBitmask(int bitmask) { set(&PhysicsObject::_categoryBitmask, bitmask); }
    int getCollisionBitmask() const { return _collisionBitmask; }
    /// Takes effect for new contacts, not for bodies that touch already.
    void setCollisionBitmask(int bitmask) { set(&PhysicsObject::_collisionBitmask, bitmask); }
    int getContactTestBitmask() const { return _contactTestBitmask; }
    void setContactTestBitmask(int bitmask) { set(&PhysicsObject::_contactTestBitmask, bitmask); }
    int getGroup() const { return _group; }
    /// Takes effect at once. Bodies with the same negative group don't collide.
    void setGroup(int group) { set(&PhysicsObject::_group, group); }

protected:
    virtual void set(int PhysicsObject::*setting, int value) = 0;

    int _categoryBitmask = -1, _collisionBitmask = -1, _contactTestBitmask = 0, _group = 0, _tag = 0;
};

/// A part of a body that collides with others. Circles, boxes and polygons add mass to their body. Edges are outlines
/// without an inside, for static bodies.
class PhysicsShape : public PhysicsObject {
public:
    enum class Type { UNKNOWN, CIRCLE, BOX, POLYGON, EDGESEGMENT, EDGEBOX, EDGEPOLYGON, EDGECHAIN };

    ~PhysicsShape() override;
    Type getType() const { return _type; }
    PhysicsBody* getBody() const { return _body; }
    bool containsPoint(const Vec2& point) const;   // the point is in the scene's coordinates

    float getArea() const { return _area; }
    float getMass() const { return _mass; }
    void setMass(float mass);
    float getMoment() const { return _moment; }
    void setMoment(float moment);
    virtual float calculateDefaultMoment() const { return 0; }
    const Vec2& getOffset() const { return _offset; }
    virtual Vec2 getCenter() const { return _offset; }

    const PhysicsMaterial& getMaterial() const { return _material; }
    void setMaterial(const PhysicsMaterial& material);
    float getDensity() const { return _material.density; }
    void setDensity(float density);   // also sets the mass, to density * area, but not the moment
    float getRestitution() const { return _material.restitution; }
    void setRestitution(float restitution);
    float getFriction() const { return _material.friction; }
    void setFriction(float friction);

    /// Moves the points, so that their centroid is at `center`.
    static void recenterPoints(std::span<Vec2> points, const Vec2& center = {});
    static Vec2 getPolyonCenter(std::span<const Vec2> points);

protected:
    void add(cpShape* shape);
    void setSolid(float area, const PhysicsMaterial& material);   // call it when the geometry is complete

    Type _type = Type::UNKNOWN;
    std::vector<cpShape*> _shapes;
    Vec2 _offset;

private:
    friend class PhysicsBody;
    void set(int PhysicsObject::*setting, int value) override;
    void updateFilter();
    void sync();

    PhysicsBody* _body = nullptr;
    float _area = 0, _mass = 0, _moment = 0;
    PhysicsMaterial _material;
};

class PhysicsShapeCircle : public PhysicsShape {
public:
    static PhysicsShapeCircle* create(
        float radius, const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT, const Vec2& offset = {});
    static float calculateArea(float radius);
    static float calculateMoment(float mass, float radius, const Vec2& offset = {});

    float getRadius() const { return _radius; }
    float calculateDefaultMoment() const override { return calculateMoment(getMass(), _radius, _offset); }

private:
    float _radius = 0;
};

/// Base class of the shapes that are made of points.
class PhysicsShapePoints : public PhysicsShape {
public:
    const std::vector<Vec2>& getPoints() const { return _points; }   // in the body's coordinates
    int getPointsCount() const { return int(_points.size()); }
    Vec2 getCenter() const override { return getPolyonCenter(_points); }

protected:
    /// Creates a segment between each point and the next one, and from the last to the first if the edge is closed.
    template<class T>
    static T* createEdge(
        Type type, std::span<const Vec2> points, bool closed, const PhysicsMaterial& material, float border);

    std::vector<Vec2> _points;
};

class PhysicsShapePolygon : public PhysicsShapePoints {
public:
    static PhysicsShapePolygon* create(std::span<const Vec2> points,
        const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT, const Vec2& offset = {});
    static float calculateArea(std::span<const Vec2> points);
    static float calculateMoment(float mass, std::span<const Vec2> points, const Vec2& offset = {});

    Vec2 getPoint(int index) const;
    float calculateDefaultMoment() const override { return calculateMoment(getMass(), _points); }

protected:
    void setPoints(std::span<const Vec2> points, const PhysicsMaterial& material, const Vec2& offset);
};

class PhysicsShapeBox : public PhysicsShapePolygon {
public:
    static PhysicsShapeBox* create(
        const Size& size, const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT, const Vec2& offset = {});
    static float calculateArea(const Size& size);
    static float calculateMoment(float mass, const Size& size, const Vec2& offset = {});

    const Size& getSize() const { return _size; }

private:
    Size _size;
};

class PhysicsShapeEdgeSegment : public PhysicsShapePoints {
public:
    static PhysicsShapeEdgeSegment* create(const Vec2& a, const Vec2& b,
        const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT, float border = 1);

    Vec2 getPointA() const { return inScene(_points[0]); }   // in the scene's coordinates
    Vec2 getPointB() const { return inScene(_points[1]); }   // in the scene's coordinates

private:
    Vec2 inScene(const Vec2& point) const;
};

class PhysicsShapeEdgeBox : public PhysicsShapePoints {
public:
    static PhysicsShapeEdgeBox* create(const Size& size,
        const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT, float border = 0, const Vec2& offset = {});
};

class PhysicsShapeEdgePolygon : public PhysicsShapePoints {
public:
    static PhysicsShapeEdgePolygon* create(std::span<const Vec2> points,
        const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT, float border = 1);
};

class PhysicsShapeEdgeChain : public PhysicsShapePoints {
public:
    static PhysicsShapeEdgeChain* create(std::span<const Vec2> points,
        const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT, float border = 1);
};

}
