#include "engine/physics/EventListenerPhysicsContact.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/node/Scene.h"
#include "script/api/common.h"
#include "script/host/tables.h"

namespace script {

using namespace cc;
using Body = PhysicsBody;
using Material = PhysicsMaterial;
using Points = std::vector<Vec2>;

// ---- types that are tables in Lua

static bool take(Lua& lua, int at, Material& material)
{
    return takeNumbers<"density", "restitution", "friction">(
        lua, at, material.density, material.restitution, material.friction);
}

template<> inline constexpr TypeName nameOf<Material>{"{density, restitution, friction}"};

static int give(Lua& lua, const Material& material)
{
    return giveTable(
        lua, "density", material.density, "restitution", material.restitution, "friction", material.friction);
}

static int give(Lua& lua, const PhysicsRayCastInfo& hit)
{
    return giveTable(lua, "shape", hit.shape, "start", hit.start, "ended", hit.end, "contact", hit.contact, "normal",
        hit.normal, "fraction", hit.fraction);
}

static int give(Lua& lua, const PhysicsContactData* data)
{
    if (!data) return lua_pushnil(lua.state), 1;
    return giveTable(lua, "points", std::span(data->points).first(data->count), "normal", data->normal, "POINT_MAX",
        PhysicsContactData::POINT_MAX);
}

// ---- callbacks of scripts; a query or a ray cast continues if they return true, or a number other than 0

static PhysicsQueryCallback asQuery(const Callback& handler)
{
    return [&](PhysicsWorld& world, PhysicsShape& shape) { return handler(&world, &shape) != 0; };
}

static void rayCast(PhysicsWorld& self, const Callback& handler, const Vec2& start, const Vec2& end)
{
    self.rayCast([&](PhysicsWorld& world, const auto& hit) { return handler(&world, hit) != 0; }, start, end);
}

/// Whether a dynamic body begins to stand on a static one.
static bool isLanding(const PhysicsContact& contact)
{
    const Body *a = contact.getShapeA()->getBody(), *b = contact.getShapeB()->getBody();
    if (a->isDynamic() == b->isDynamic()) return false;
    const Vec2 gravity = a->getWorld()->getGravity(), normal = contact.getContactData()->normal;   // from a to b
    const float slope = normal.dot(gravity) / gravity.length();   // 1 or -1 on level ground; nan without gravity
    return (a->isDynamic() ? slope : -slope) > 0.7f;
}

/// Logs a contact function that returns nothing, and so lets a hero fall through the floor. For coins that the function
/// removes, it needs no result.
static void checkResult(const Call& call, const PhysicsContact& contact, const auto&...)
{
    using Code = PhysicsContact::EventCode;
    const bool needsResult = contact.getEventCode() == Code::BEGIN || contact.getEventCode() == Code::PRESOLVE;
    if (!needsResult || call.hasResult()) return;
    if (collide(*contact.getShapeA(), *contact.getShapeB()) && isLanding(contact))
        warn("End the contact function with return true, or with false if the bodies may pass through each other");
}

using Contact = EventListenerPhysicsContact;
static constexpr char contactEvents[] =
    "53 onContactBegin, 54 onContactPreSolve, 55 onContactPostSolve, 56 onContactSeparate";
using ContactHandlers = ListenerHandlers<Contact, contactEvents, HandlerType::CONTACT_FIRST, &Contact::onContactBegin,
    &Contact::onContactPreSolve, &Contact::onContactPostSolve, &Contact::onContactSeparate>;

const Classes physics = {
    CLASS(PhysicsWorld, void,
        PLAIN(getGravity, setGravity, getSpeed, setSpeed, getUpdateRate, setUpdateRate, getDebugDrawMask,
            setDebugDrawMask, getAllBodies, getBody, getShape, getShapes, removeAllBodies, addJoint),
        FN(removeBody, with<int>, with<Body*>), FN(removeJoint, with<PhysicsJoint*>, with<PhysicsJoint*, bool>),
        FN(removeAllJoints, with<>, with<bool>), {"getScene", [](T& self) { return &self.getScene(); }},
        {"queryPoint", [](T& self, Callback found, Vec2 point) { self.queryPoint(asQuery(found), point); }},
        {"queryRect", [](T& self, Callback found, Rect rect) { self.queryRect(asQuery(found), rect); }},
        {"rayCast", calls<rayCast>}),

    CLASS(PhysicsBody, Ref,
        PLAIN(getShapes, getFirstShape, getShape, getJoints, getWorld, getNode, removeFromWorld, applyTorque,
            resetForces, getVelocity, setVelocity, getVelocityAtLocalPoint, getVelocityAtWorldPoint, getAngularVelocity,
            setAngularVelocity, getVelocityLimit, setVelocityLimit, getAngularVelocityLimit, setAngularVelocityLimit,
            getLinearDamping, setLinearDamping, getAngularDamping, setAngularDamping, getMass, setMass, addMass,
            getMoment, setMoment, addMoment, isDynamic, setDynamic, isEnabled, setEnable, isGravityEnabled,
            setGravityEnable, isRotationEnabled, setRotationEnable, isResting, setResting, getPosition, getRotation,
            getPositionOffset, setPositionOffset, getRotationOffset, setRotationOffset, local2World, world2Local,
            getGroup, setGroup, getTag, setTag, getCategoryBitmask),
        FN(setCategoryBitmask, with<Bitmask>), PLAIN(getCollisionBitmask), FN(setCollisionBitmask, with<Bitmask>),
        PLAIN(getContactTestBitmask), FN(setContactTestBitmask, with<Bitmask>),
        STATIC(create, with<>, with<float>, with<float, float>),
        STATIC(createCircle, with<float>, with<float, Material>, with<float, Material, Vec2>),
        STATIC(createBox, with<Size>, with<Size, Material>, with<Size, Material, Vec2>),
        STATIC(createPolygon, with<Points>, with<Points, Material>, with<Points, Material, Vec2>),
        STATIC(createEdgeSegment, with<Vec2, Vec2>, with<Vec2, Vec2, Material>, with<Vec2, Vec2, Material, float>),
        STATIC(createEdgeBox, with<Size>, with<Size, Material>, with<Size, Material, float>,
            with<Size, Material, float, Vec2>),
        STATIC(createEdgePolygon, with<Points>, with<Points, Material>, with<Points, Material, float>),
        STATIC(createEdgeChain, with<Points>, with<Points, Material>, with<Points, Material, float>),
        FN(addShape, with<PhysicsShape*>, with<PhysicsShape*, bool>),
        FN(removeShape, with<int>, with<int, bool>, with<PhysicsShape*>, with<PhysicsShape*, bool>),
        FN(removeAllShapes, with<>, with<bool>), FN(applyForce, with<Vec2>, with<Vec2, Vec2>),
        FN(applyImpulse, with<Vec2>, with<Vec2, Vec2>)),

    CLASS(PhysicsShape, Ref,
        PLAIN(getType, getBody, containsPoint, getCenter, getOffset, getArea, calculateDefaultMoment, getMaterial,
            setMaterial, getDensity, setDensity, getMass, setMass, getMoment, setMoment, getFriction, setFriction,
            getRestitution, setRestitution, getGroup, setGroup, getTag, setTag, getCategoryBitmask),
        FN(setCategoryBitmask, with<Bitmask>), PLAIN(getCollisionBitmask), FN(setCollisionBitmask, with<Bitmask>),
        PLAIN(getContactTestBitmask), FN(setContactTestBitmask, with<Bitmask>),
        {"getPolyonCenter", [](const Points& points) { return PhysicsShape::getPolyonCenter(points); }},
        {"recenterPoints", function(
                               [](auto& points, auto&... center) {
                                   PhysicsShape::recenterPoints(points, center...);
                                   return points;
                               },
                               with<Points>, with<Points, Vec2>)}),
    CLASS(PhysicsShapeCircle, PhysicsShape, PLAIN(getRadius),
        STATIC(create, with<float>, with<float, Material>, with<float, Material, Vec2>),
        STATIC(calculateArea, with<float>), STATIC(calculateMoment, with<float, float>, with<float, float, Vec2>)),
    CLASS(PhysicsShapePolygon, PhysicsShape, PLAIN(getPointsCount, getPoint, getPoints),
        STATIC(create, with<Points>, with<Points, Material>, with<Points, Material, Vec2>),
        STATIC(calculateArea, with<Points>), STATIC(calculateMoment, with<float, Points>)),
    CLASS(PhysicsShapeBox, PhysicsShape, PLAIN(getSize, getPointsCount, getPoints),
        STATIC(create, with<Size>, with<Size, Material>, with<Size, Material, Vec2>), STATIC(calculateArea, with<Size>),
        STATIC(calculateMoment, with<float, Size>, with<float, Size, Vec2>)),
    CLASS(PhysicsShapeEdgeSegment, PhysicsShape, PLAIN(getPointA, getPointB),
        STATIC(create, with<Vec2, Vec2>, with<Vec2, Vec2, Material>, with<Vec2, Vec2, Material, float>)),
    CLASS(PhysicsShapeEdgeBox, PhysicsShape, PLAIN(getPointsCount, getPoints),
        STATIC(
            create, with<Size>, with<Size, Material>, with<Size, Material, float>, with<Size, Material, float, Vec2>)),
    CLASS(PhysicsShapeEdgePolygon, PhysicsShape, PLAIN(getPointsCount, getPoints),
        STATIC(create, with<Points>, with<Points, Material>, with<Points, Material, float>)),
    CLASS(PhysicsShapeEdgeChain, PhysicsShape, PLAIN(getPointsCount, getPoints),
        STATIC(create, with<Points>, with<Points, Material>, with<Points, Material, float>)),

    CLASS(PhysicsContact, EventCustom, PLAIN(getShapeA, getShapeB, getEventCode, getContactData, getPreContactData)),
    CLASS(PhysicsContactPostSolve, void, PLAIN(getFriction, getRestitution, getSurfaceVelocity)),
    CLASS(PhysicsContactPreSolve, void,
        PLAIN(
            getFriction, setFriction, getRestitution, setRestitution, getSurfaceVelocity, setSurfaceVelocity, ignore)),
    CLASS(EventListenerPhysicsContact, EventListenerCustom, PLAIN(create), {"clone", calls<ContactHandlers::clone>},
        {"registerScriptHandler", calls<ContactHandlers::set>}),
    CLASS(EventListenerPhysicsContactWithBodies, EventListenerPhysicsContact, PLAIN(create, hitTest)),
    CLASS(EventListenerPhysicsContactWithShapes, EventListenerPhysicsContact, PLAIN(create, hitTest)),
    CLASS(EventListenerPhysicsContactWithGroup, EventListenerPhysicsContact, PLAIN(create, hitTest)),

    CLASS(PhysicsJoint, void,
        PLAIN(getBodyA, getBodyB, getWorld, removeFormWorld, destroy, isEnabled, setEnable, isCollisionEnabled,
            setCollisionEnable, getMaxForce, setMaxForce, getTag, setTag)),
    CLASS(PhysicsJointFixed, PhysicsJoint, PLAIN(construct)),
    CLASS(PhysicsJointPin, PhysicsJoint, PLAIN(construct)),
    CLASS(PhysicsJointLimit, PhysicsJoint,
        PLAIN(getAnchr1, setAnchr1, getAnchr2, setAnchr2, getMin, setMin, getMax, setMax),
        STATIC(construct, with<Body*, Body*, Vec2, Vec2>, with<Body*, Body*, Vec2, Vec2, float, float>)),
    CLASS(PhysicsJointDistance, PhysicsJoint, PLAIN(construct, getDistance, setDistance)),
    CLASS(PhysicsJointSpring, PhysicsJoint,
        PLAIN(construct, getAnchr1, setAnchr1, getAnchr2, setAnchr2, getRestLength, setRestLength, getStiffness,
            setStiffness, getDamping, setDamping)),
    CLASS(PhysicsJointGroove, PhysicsJoint,
        PLAIN(construct, getGrooveA, setGrooveA, getGrooveB, setGrooveB, getAnchr2, setAnchr2)),
    CLASS(PhysicsJointRotarySpring, PhysicsJoint,
        PLAIN(construct, getRestAngle, setRestAngle, getStiffness, setStiffness, getDamping, setDamping)),
    CLASS(PhysicsJointRotaryLimit, PhysicsJoint, PLAIN(getMin, setMin, getMax, setMax),
        STATIC(construct, with<Body*, Body*>, with<Body*, Body*, float, float>)),
    CLASS(PhysicsJointRatchet, PhysicsJoint,
        PLAIN(construct, getAngle, setAngle, getPhase, setPhase, getRatchet, setRatchet)),
    CLASS(PhysicsJointGear, PhysicsJoint, PLAIN(construct, getPhase, setPhase, getRatio, setRatio)),
    CLASS(PhysicsJointMotor, PhysicsJoint, PLAIN(construct, getRate, setRate)),
};

/// Constants of physics.
const std::string_view physicsInLua = R"lua(
PHYSICS_INFINITY = math.huge
cc.PhysicsDebugDraw = {}   -- a name without functions
for name, bits in pairs {NONE = 0, SHAPE = 1, JOINT = 2, CONTACT = 4, ALL = 7} do
    cc.PhysicsWorld['DEBUGDRAW_' .. name] = bits
end
)lua";

}
