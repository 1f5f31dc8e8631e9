#include "engine/physics/PhysicsShape.h"

#include "engine/base/Complaint.h"
#include "engine/base/StringUtils.h"
#include "engine/physics/Chipmunk.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SpaceLock.h"

#include <algorithm>
#include <array>

namespace cc {

static std::vector<cpVect> toChipmunk(std::span<const Vec2> points, const Vec2& offset = {})
{
    std::vector<cpVect> vectors;
    for (const Vec2& point : points) vectors.push_back(toChipmunk(point + offset));
    return vectors;
}

// ---- for all kinds of shapes

PhysicsShape::~PhysicsShape()
{
    for (cpShape* shape : _shapes) cpShapeFree(shape);
}

bool PhysicsShape::containsPoint(const Vec2& point) const
{
    return std::ranges::any_of(_shapes, [&](cpShape* shape) {
        // Outside a space, chipmunk doesn't update the shape's position.
        cpShapeUpdate(shape, shape->body ? shape->body->transform : cpTransformIdentity);
        return cpShapePointQuery(shape, toChipmunk(point), nullptr) < 0;
    });
}

void PhysicsShape::setMass(float mass)
{
    if (!(mass >= 0)) return;
    if (_body) _body->addMass(-_mass);
    _mass = mass;
    if (_body) _body->addMass(_mass);
}

void PhysicsShape::setMoment(float moment)
{
    if (!(moment >= 0)) return;
    if (_body) _body->addMoment(-_moment);
    _moment = moment;
    if (_body) _body->addMoment(_moment);
}

void PhysicsShape::setMaterial(const PhysicsMaterial& material)
{
    setDensity(material.density);
    setRestitution(material.restitution);
    setFriction(material.friction);
}

void PhysicsShape::setDensity(float density)
{
    if (!(density >= 0)) return;
    _material.density = density;
    if (density == PHYSICS_INFINITY) setMass(PHYSICS_INFINITY);
    else if (_area > 0) setMass(_area * density);
}

void PhysicsShape::setRestitution(float restitution)
{
    if (!(restitution >= 0)) return;
    _material.restitution = restitution;
    for (cpShape* shape : _shapes) cpShapeSetElasticity(shape, sane(restitution));
}

void PhysicsShape::setFriction(float friction)
{
    if (!(friction >= 0)) return;
    _material.friction = friction;
    for (cpShape* shape : _shapes) cpShapeSetFriction(shape, sane(friction));
}

void PhysicsShape::recenterPoints(std::span<Vec2> points, const Vec2& center)
{
    Vec2 offset = center - getPolyonCenter(points);
    for (Vec2& point : points) point += offset;
}

Vec2 PhysicsShape::getPolyonCenter(std::span<const Vec2> points)
{
    Vec2 center = fromChipmunk(cpCentroidForPoly(int(points.size()), toChipmunk(points).data()));
    if (std::isfinite(center.x) && std::isfinite(center.y)) return center;
    Vec2 sum;   // the points enclose no area, so return their average
    for (const Vec2& point : points) sum += point;
    return points.empty() ? sum : sum * (1.0f / float(points.size()));
}

void PhysicsShape::add(cpShape* shape)
{
    cpShapeSetUserData(shape, this);
    _shapes.push_back(shape);
}

void PhysicsShape::setSolid(float area, const PhysicsMaterial& material)
{
    _area = area;
    setMaterial(material);
    _moment = calculateDefaultMoment();
}

void PhysicsShape::set(int PhysicsObject::*setting, int value)
{
    this->*setting = value;
    updateFilter();
    if (_body && !_body->isDynamic()) _body->sync();   // the masks decide whether chipmunk can treat it as static
}

/// Tells chipmunk which pairs of shapes it can skip: two static bodies, unless listeners want their contacts. Without
/// this filter, all neighbouring tiles of a level would be tested in each step. A tile is a static body that the game
/// doesn't move. Two tiles are compared by their actual masks. Other bodies can't be, because a change of the filter
/// ends all contacts of a shape at once.
void PhysicsShape::updateFilter()
{
    constexpr cpBitmask tile = 1, movedByGame = 2, dynamic = 4;
    // Makes space for these bits: the three highest bits of a mask share the three lowest.
    const auto fold = [](cpBitmask mask) { return (mask | mask >> 29) << 3; };
    cpBitmask kind = dynamic, others = CP_ALL_CATEGORIES;
    if (_body && !_body->isDynamic()) {
        const bool isTile = !_body->_isMovedByGame;
        kind = isTile ? tile | fold(_categoryBitmask) : movedByGame;
        others = dynamic | (isTile ? fold(_contactTestBitmask) : 0);
        if (_contactTestBitmask) others |= isTile ? movedByGame : movedByGame | tile;
    }
    const cpGroup apart = _group < 0 ? _group : CP_NO_GROUP;   // shapes of the same chipmunk group never collide
    for (cpShape* shape : _shapes) cpShapeSetFilter(shape, cpShapeFilterNew(apart, kind, others));
}

/// Attaches the chipmunk shapes to the chipmunk body, and adds them to the body's space.
void PhysicsShape::sync()
{
    const auto again = [self = RefPtr(this)] { self->sync(); };
    cpBody* wanted = _body ? _body->_body : nullptr;
    for (cpShape* shape : _shapes) {
        if (shape->space && shape->body == wanted) continue;
        if (SpaceLock::postpones(shape->space, again)) return;
        if (shape->space) cpSpaceRemoveShape(shape->space, shape);
        cpShapeSetBody(shape, wanted);
    }
    const bool isNew = wanted && wanted->space && !_shapes.front()->space;
    if (!isNew || !_body->_world || SpaceLock::postpones(wanted->space, again)) return;
    for (cpShape* shape : _shapes) cpSpaceAddShape(wanted->space, shape);
    if (cpBodyGetType(wanted) == CP_BODY_TYPE_STATIC) _body->_world->countNewTile();
}

// ---- the kinds of shapes

PhysicsShapeCircle* PhysicsShapeCircle::create(float radius, const PhysicsMaterial& material, const Vec2& offset)
{
    if (!(radius >= 0)) {
        complain(StringUtils::format("PhysicsShapeCircle: the radius can't be %g", radius));
        return nullptr;
    }
    auto* circle = autoreleased<PhysicsShapeCircle>();
    circle->_type = Type::CIRCLE;
    circle->_radius = radius;
    circle->_offset = offset;
    circle->add(cpCircleShapeNew(nullptr, sane(radius), toChipmunk(offset)));
    circle->setSolid(calculateArea(radius), material);
    return circle;
}

float PhysicsShapeCircle::calculateArea(float radius) { return cpAreaForCircle(0, radius); }

float PhysicsShapeCircle::calculateMoment(float mass, float radius, const Vec2& offset)
{
    return mass == PHYSICS_INFINITY ? mass : cpMomentForCircle(mass, 0, radius, toChipmunk(offset));
}

/// Returns the corners of the convex hull, counter-clockwise. Chipmunk's own function can read beyond its array because
/// of rounding errors.
static std::vector<cpVect> hullOf(std::vector<cpVect> points)
{
    std::ranges::sort(points, {}, [](cpVect point) { return std::pair(point.x, point.y); });
    points.erase(std::unique(points.begin(), points.end(), cpveql), points.end());
    if (points.size() < 3) return points;
    std::vector<cpVect> hull;
    for (int side = 0; side < 2; ++side) {   // the lower side from left to right, then the upper side back
        const std::size_t start = hull.size();
        auto turnsLeftTo = [&](cpVect next) { return cpvcross(hull.back() - hull.end()[-2], next - hull.back()) > 0; };
        for (cpVect point : points) {
            while (hull.size() >= start + 2 && !turnsLeftTo(point)) hull.pop_back();
            hull.push_back(point);
        }
        hull.pop_back();   // the other side begins with this corner
        std::ranges::reverse(points);
    }
    return hull;
}

/// Puts the corners of a hull into the order of the original points: the same first point, the same direction.
static std::vector<cpVect> inOrderOf(const std::vector<cpVect>& points, std::vector<cpVect> hull)
{
    if (cpAreaForPoly(int(points.size()), points.data(), 0) < 0) std::ranges::reverse(hull);
    if (auto first = std::find(hull.begin(), hull.end(), points.front()); first != hull.end())
        std::ranges::rotate(hull, first);
    return hull;
}

/// Creates a polygon. Chipmunk divides by the length of each side, so one or two points become a circle or a segment
/// with the radius 0.
static cpShape* newSolid(std::span<const cpVect> hull)
{
    switch (hull.size()) {
    case 1: return cpCircleShapeNew(nullptr, 0, hull[0]);
    case 2: return cpSegmentShapeNew(nullptr, hull[0], hull[1], 0);
    default: return cpPolyShapeNewRaw(nullptr, int(hull.size()), hull.data(), 0);
    }
}

PhysicsShapePolygon* PhysicsShapePolygon::create(
    std::span<const Vec2> points, const PhysicsMaterial& material, const Vec2& offset)
{
    if (points.empty()) {
        complain("PhysicsShapePolygon: there are no points");
        return nullptr;
    }
    auto* polygon = autoreleased<PhysicsShapePolygon>();
    polygon->_type = Type::POLYGON;
    polygon->setPoints(points, material, offset);
    return polygon;
}

float PhysicsShapePolygon::calculateArea(std::span<const Vec2> points)
{
    return std::abs(cpAreaForPoly(int(points.size()), toChipmunk(points).data(), 0));   // negative if clockwise
}

float PhysicsShapePolygon::calculateMoment(float mass, std::span<const Vec2> points, const Vec2& offset)
{
    if (mass == PHYSICS_INFINITY) return mass;
    float moment = cpMomentForPoly(mass, int(points.size()), toChipmunk(points).data(), toChipmunk(offset), 0);
    return std::isfinite(moment) ? moment : 0;
}

Vec2 PhysicsShapePolygon::getPoint(int index) const
{
    return index >= 0 && index < getPointsCount() ? _points[index] : Vec2();
}

void PhysicsShapePolygon::setPoints(std::span<const Vec2> points, const PhysicsMaterial& material, const Vec2& offset)
{
    auto corners = toChipmunk(points, offset);
    auto hull = hullOf(corners);
    for (cpVect corner : hull.size() < 3 ? corners : inOrderOf(corners, hull)) _points.push_back(fromChipmunk(corner));
    add(newSolid(hull));
    setSolid(calculateArea(_points), material);
}

static std::array<Vec2, 4> cornersOf(const Size& size, const Vec2& center = {})
{
    float x = size.width / 2, y = size.height / 2;
    return {center + Vec2(-x, -y), center + Vec2(-x, y), center + Vec2(x, y), center + Vec2(x, -y)};
}

PhysicsShapeBox* PhysicsShapeBox::create(const Size& size, const PhysicsMaterial& material, const Vec2& offset)
{
    auto* box = autoreleased<PhysicsShapeBox>();
    box->_type = Type::BOX;
    box->_size = size;
    box->_offset = offset;
    box->setPoints(cornersOf(size), material, offset);
    return box;
}

float PhysicsShapeBox::calculateArea(const Size& size) { return PhysicsShapePolygon::calculateArea(cornersOf(size)); }

float PhysicsShapeBox::calculateMoment(float mass, const Size& size, const Vec2& offset)
{
    return PhysicsShapePolygon::calculateMoment(mass, cornersOf(size), offset);
}

template<class T>
T* PhysicsShapePoints::createEdge(
    Type type, std::span<const Vec2> points, bool closed, const PhysicsMaterial& material, float border)
{
    if (points.size() < 2) {
        complain("PhysicsShape: an edge needs two points or more");
        return nullptr;
    }
    auto* edge = autoreleased<T>();
    edge->_type = type;
    edge->_points.assign(points.begin(), points.end());
    for (std::size_t i = 0; i < points.size() - (closed ? 0 : 1); ++i) {
        const Vec2& next = points[(i + 1) % points.size()];
        edge->add(cpSegmentShapeNew(nullptr, toChipmunk(points[i]), toChipmunk(next), sane(border)));
    }
    edge->setMass(PHYSICS_INFINITY);
    edge->setMoment(PHYSICS_INFINITY);
    edge->setMaterial(material);
    return edge;
}

PhysicsShapeEdgeSegment* PhysicsShapeEdgeSegment::create(
    const Vec2& a, const Vec2& b, const PhysicsMaterial& material, float border)
{
    return createEdge<PhysicsShapeEdgeSegment>(Type::EDGESEGMENT, std::array{a, b}, false, material, border);
}

Vec2 PhysicsShapeEdgeSegment::inScene(const Vec2& point) const
{
    return getBody() ? getBody()->local2World(point) : point;
}

PhysicsShapeEdgeBox* PhysicsShapeEdgeBox::create(
    const Size& size, const PhysicsMaterial& material, float border, const Vec2& offset)
{
    const auto [a, b, c, d] = cornersOf(size, offset);
    auto* edge = createEdge<PhysicsShapeEdgeBox>(Type::EDGEBOX, std::array{a, d, c, b}, true, material, border);
    edge->_offset = offset;
    return edge;
}

PhysicsShapeEdgePolygon* PhysicsShapeEdgePolygon::create(
    std::span<const Vec2> points, const PhysicsMaterial& material, float border)
{
    return createEdge<PhysicsShapeEdgePolygon>(Type::EDGEPOLYGON, points, true, material, border);
}

PhysicsShapeEdgeChain* PhysicsShapeEdgeChain::create(
    std::span<const Vec2> points, const PhysicsMaterial& material, float border)
{
    return createEdge<PhysicsShapeEdgeChain>(Type::EDGECHAIN, points, false, material, border);
}

}
