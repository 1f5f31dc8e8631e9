#pragma once

#include "engine/base/Vector.h"
#include "engine/physics/Chipmunk.h"
#include "engine/physics/ContinuousCollision.h"
#include "engine/physics/GuidedMovement.h"
#include "engine/physics/KinematicMotion.h"
#include "engine/physics/PhysicsShape.h"
#include "engine/physics/ScriptVelocity.h"

namespace cc {

class Node;
class PhysicsJoint;
class PhysicsWorld;

inline constexpr PhysicsMaterial PHYSICSBODY_MATERIAL_DEFAULT{0.1f, 0.5f, 0.5f};

/// Lets a node fall, collide and hang on joints. The body's position is in the scene's coordinates; its rotation is
/// clockwise, in degrees. In each frame, the body moves its node. When the game moves the node, the node moves the
/// body.
class PhysicsBody : public PhysicsObject {
public:
    // 0 stands for the default mass or moment.
    static PhysicsBody* create(float mass = 0, float moment = 0);
    static PhysicsBody* createCircle(
        float radius, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, const Vec2& offset = {})
    {
        return createWith(PhysicsShapeCircle::create(radius, material, offset));
    }
    static PhysicsBody* createBox(
        const Size& size, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, const Vec2& offset = {})
    {
        return createWith(PhysicsShapeBox::create(size, material, offset));
    }
    static PhysicsBody* createPolygon(std::span<const Vec2> points,
        const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, const Vec2& offset = {})
    {
        return createWith(PhysicsShapePolygon::create(points, material, offset));
    }

    // Bodies with edge shapes are static.
    static PhysicsBody* createEdgeSegment(
        const Vec2& a, const Vec2& b, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, float border = 1)
    {
        return createWith(PhysicsShapeEdgeSegment::create(a, b, material, border), false);
    }
    static PhysicsBody* createEdgeBox(const Size& size, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT,
        float border = 1, const Vec2& offset = {})
    {
        return createWith(PhysicsShapeEdgeBox::create(size, material, border, offset), false);
    }
    static PhysicsBody* createEdgePolygon(
        std::span<const Vec2> points, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, float border = 1)
    {
        return createWith(PhysicsShapeEdgePolygon::create(points, material, border), false);
    }
    static PhysicsBody* createEdgeChain(
        std::span<const Vec2> points, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, float border = 1)
    {
        return createWith(PhysicsShapeEdgeChain::create(points, material, border), false);
    }

    PhysicsBody();
    ~PhysicsBody() override;

    // ---- for the node and the world
    Node* getNode() const { return _node; }
    void setNode(Node* node) { _node = node; }
    PhysicsWorld* getWorld() const { return _world; }
    void removeFromWorld();
    bool isMovingNode() const { return _movingNode; }             // then the node must not move the body in return
    bool isLift() const { return !_dynamic && _isMovedByGame; }   // a static body that the game moves
    void setPosition(const Vec2& position);
    void setRotation(float degrees);
    void moveTo(const Vec2& position);   // moves the node, too
    KinematicMotion& getMotion() { return _motion; }
    ScriptVelocity& getScriptVelocity() { return _velocity; }
    ContinuousCollision& getContinuousCollision() { return _collision; }
    void beginStep(int index, int usualSteps);
    void endStep();
    void endFrame(float frameTime);

    // ---- shapes
    PhysicsShape* addShape(PhysicsShape* shape, bool addMassAndMoment = true);
    void removeShape(PhysicsShape* shape, bool reduceMassAndMoment = true);
    void removeShape(int tag, bool reduceMassAndMoment = true) { removeShape(getShape(tag), reduceMassAndMoment); }
    void removeAllShapes(bool reduceMassAndMoment = true);
    const Vector<PhysicsShape*>& getShapes() const { return _shapes; }
    PhysicsShape* getFirstShape() const { return _shapes.empty() ? nullptr : _shapes.front(); }
    PhysicsShape* getShape(int tag) const;
    const Vector<PhysicsJoint*>& getJoints() const { return _joints; }

    // ---- mass
    float getMass() const { return _mass > 0 ? _mass : 1; }
    /// Doesn't change the moment, so call `setMoment`, too. With PHYSICS_INFINITY, other bodies can't push this one. It
    /// also falls through floors, so call `setGravityEnable(false)`.
    void setMass(float mass) { setInertia(_mass, mass); }
    void addMass(float mass) { addInertia(mass, 0); }
    float getMoment() const { return _moment > 0 ? _moment : 200; }
    /// With PHYSICS_INFINITY, other bodies can't turn this one.
    void setMoment(float moment) { setInertia(_moment, moment); }
    void addMoment(float moment) { addInertia(0, moment); }

    // ---- switches
    bool isDynamic() const { return _dynamic; }
    void setDynamic(bool dynamic);   // static bodies collide with dynamic ones, but only the game moves them
    bool isEnabled() const { return _enabled; }
    void setEnable(bool enable);
    bool isRotationEnabled() const { return _rotationEnabled; }
    void setRotationEnable(bool enable);
    bool isGravityEnabled() const { return _gravityEnabled; }
    void setGravityEnable(bool enable);
    bool isResting() const { return _resting; }
    void setResting(bool rest);   // a resting body ignores gravity until another body or the game moves it

    // ---- motion; offsets are from the body's position, in the scene's directions
    void applyForce(const Vec2& force, const Vec2& offset = {});   // acts in each step until resetForces
    void resetForces();
    void applyTorque(float torque);   // replaces the earlier torque
    void applyImpulse(const Vec2& impulse, const Vec2& offset = {});
    Vec2 getVelocity() const { return _velocity.get(); }
    void setVelocity(const Vec2& velocity);
    Vec2 getVelocityAtLocalPoint(const Vec2& point) const { return getVelocityAtWorldPoint(local2World(point)); }
    Vec2 getVelocityAtWorldPoint(const Vec2& point) const
    {
        return fromChipmunk(cpBodyGetVelocityAtWorldPoint(_body, toChipmunk(point))) + _velocity.getLead();
    }
    float getAngularVelocity() const { return cpBodyGetAngularVelocity(_body); }
    void setAngularVelocity(float velocity);   // in radians per second, counter-clockwise
    float getVelocityLimit() const { return _velocityLimit; }
    void setVelocityLimit(float limit) { _velocityLimit = std::max(limit, 0.0f); }   // setVelocity isn't limited
    float getAngularVelocityLimit() const { return _angularVelocityLimit; }          // in radians per second
    void setAngularVelocityLimit(float limit) { _angularVelocityLimit = std::max(limit, 0.0f); }
    float getLinearDamping() const { return _linearDamping; }
    void setLinearDamping(float damping) { _linearDamping = damping; }
    float getAngularDamping() const { return _angularDamping; }
    void setAngularDamping(float damping) { _angularDamping = damping; }

    // ---- position
    Vec2 getPosition() const { return fromChipmunk(cpBodyGetPosition(_body)) - _positionOffset; }
    float getRotation() const;
    const Vec2& getPositionOffset() const { return _positionOffset; }
    void setPositionOffset(const Vec2& offset);   // from the node's position to the body's
    float getRotationOffset() const { return _rotationOffset; }
    void setRotationOffset(float degrees);
    Vec2 world2Local(const Vec2& point) const { return fromChipmunk(cpBodyWorldToLocal(_body, toChipmunk(point))); }
    Vec2 local2World(const Vec2& point) const { return fromChipmunk(cpBodyLocalToWorld(_body, toChipmunk(point))); }

private:
    friend class PhysicsJoint;
    friend class PhysicsShape;
    friend class PhysicsWorld;

    static PhysicsBody* createWith(PhysicsShape* shape, bool dynamic = true);   // null without a shape
    void moveNode();
    void setInertia(float& inertia, float value);
    void addInertia(float mass, float moment);
    void set(int PhysicsObject::*setting, int value) override;   // also for all shapes
    void reindex();
    void setMovedByGame(bool isMovedByGame);
    void sync();

    float _mass = 0, _moment = 0;   // 0 stands for the default
    cpBody* _body;
    KinematicMotion _motion{*_body};
    ScriptVelocity _velocity{*_body};
    ContinuousCollision _collision{_body};
    GuidedMovement _guidedMovement;
    Node* _node = nullptr;
    PhysicsWorld* _world = nullptr;
    Vector<PhysicsShape*> _shapes;
    Vector<PhysicsJoint*> _joints;
    bool _dynamic = true, _enabled = true, _rotationEnabled = true, _gravityEnabled = true;
    bool _resting = false, _movingNode = false;
    bool _isOneOfMany = false;     // added to a full world; see PhysicsWorld::addBody
    bool _isMovedByGame = false;   // since it was added to its world
    float _velocityLimit = PHYSICS_INFINITY, _angularVelocityLimit = PHYSICS_INFINITY;
    float _linearDamping = 0, _angularDamping = 0;
    Vec2 _positionOffset;
    float _rotationOffset = 0;
};

}
