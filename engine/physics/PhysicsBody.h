#pragma once

#include "engine/base/Vector.h"
#include "engine/physics/PhysicsShape.h"

struct cpBody;

namespace cc {

class Node;
class PhysicsJoint;
class PhysicsWorld;

inline constexpr PhysicsMaterial PHYSICSBODY_MATERIAL_DEFAULT{0.1f, 0.5f, 0.5f};

/// Lets a node fall, collide and hang on joints. Its place is in the space of the scene, turned clockwise in degrees.
/// After every step of its world it moves its node; when the game moves the node, the node moves the body.
class PhysicsBody : public Ref {
public:
    static PhysicsBody* create();
    static PhysicsBody* create(float mass);
    static PhysicsBody* create(float mass, float moment);
    static PhysicsBody* createCircle(
        float radius, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, const Vec2& offset = {});
    static PhysicsBody* createBox(
        const Size& size, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, const Vec2& offset = {});
    static PhysicsBody* createPolygon(std::span<const Vec2> points,
        const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, const Vec2& offset = {});

    // These never move by themselves.
    static PhysicsBody* createEdgeSegment(
        const Vec2& a, const Vec2& b, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, float border = 1);
    static PhysicsBody* createEdgeBox(const Size& size, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT,
        float border = 1, const Vec2& offset = {});
    static PhysicsBody* createEdgePolygon(
        std::span<const Vec2> points, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, float border = 1);
    static PhysicsBody* createEdgeChain(
        std::span<const Vec2> points, const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT, float border = 1);

    PhysicsBody();
    ~PhysicsBody() override;

    // ---- what the node uses
    Node* getNode() const { return _node; }
    void setNode(Node* node) { _node = node; }
    PhysicsWorld* getWorld() const { return _world; }
    void removeFromWorld();
    bool isMovingNode() const { return _movingNode; }   // the node must not move the body in return
    void setPosition(const Vec2& position);
    void setRotation(float degrees);
    void update(float delta);   // after a step of the world
    bool hasNewVelocity() const
    {
        return _hasNewVelocity;
    }   // by the game, which has set its velocity since the last step
    void setNewVelocity(bool driven) { _hasNewVelocity = driven; }
    const Vec2& getWayPlaced() const { return _wayPlaced; }   // by the game since the last step, while it is dynamic

    // ---- shapes
    PhysicsShape* addShape(PhysicsShape* shape, bool addMassAndMoment = true);
    void removeShape(PhysicsShape* shape, bool reduceMassAndMoment = true);
    void removeShape(int tag, bool reduceMassAndMoment = true);
    void removeAllShapes(bool reduceMassAndMoment = true);
    const Vector<PhysicsShape*>& getShapes() const { return _shapes; }
    PhysicsShape* getFirstShape() const { return _shapes.empty() ? nullptr : _shapes.front(); }
    PhysicsShape* getShape(int tag) const;
    const Vector<PhysicsJoint*>& getJoints() const { return _joints; }

    // ---- mass; PHYSICS_INFINITY for what nothing moves or turns
    float getMass() const { return _mass.value; }
    void setMass(float mass);
    void addMass(float mass);
    float getMoment() const { return _moment.value; }
    void setMoment(float moment);
    void addMoment(float moment);

    // ---- switches
    bool isDynamic() const { return _dynamic; }
    void setDynamic(bool dynamic);   // a static body collides, but only the game moves it
    bool isEnabled() const { return _enabled; }
    void setEnable(bool enable);
    bool isRotationEnabled() const { return _rotationEnabled; }
    void setRotationEnable(bool enable);
    bool isGravityEnabled() const { return _gravityEnabled; }
    void setGravityEnable(bool enable);
    bool isResting() const { return _resting; }
    void setResting(bool rest);   // stands still until something moves it

    // ---- motion; offsets count from the position
    void applyForce(const Vec2& force, const Vec2& offset = {});   // lasts until resetForces
    void resetForces();
    void applyTorque(float torque);   // replaces the one before
    void applyImpulse(const Vec2& impulse, const Vec2& offset = {});
    Vec2 getVelocity() const;
    void setVelocity(const Vec2& velocity);
    Vec2 getVelocityAtLocalPoint(const Vec2& point) const;
    Vec2 getVelocityAtWorldPoint(const Vec2& point) const;
    float getAngularVelocity() const;
    void setAngularVelocity(float velocity);
    float getVelocityLimit() const { return _velocityLimit; }
    void setVelocityLimit(float limit) { _velocityLimit = std::max(limit, 0.0f); }   // setVelocity can go beyond
    float getAngularVelocityLimit() const { return _angularVelocityLimit; }
    void setAngularVelocityLimit(float limit) { _angularVelocityLimit = std::max(limit, 0.0f); }
    float getLinearDamping() const { return _linearDamping; }
    void setLinearDamping(float damping) { _linearDamping = damping; }
    float getAngularDamping() const { return _angularDamping; }
    void setAngularDamping(float damping) { _angularDamping = damping; }

    // ---- place
    Vec2 getPosition() const;
    float getRotation() const;
    const Vec2& getPositionOffset() const { return _positionOffset; }
    void setPositionOffset(const Vec2& offset);   // from the node to the body
    float getRotationOffset() const { return _rotationOffset; }
    void setRotationOffset(float degrees);
    Vec2 world2Local(const Vec2& point) const;
    Vec2 local2World(const Vec2& point) const;

    // ---- of all its shapes; see PhysicsShape
    int getCategoryBitmask() const { return _categoryBitmask; }
    void setCategoryBitmask(int bitmask);
    int getCollisionBitmask() const { return _collisionBitmask; }
    void setCollisionBitmask(int bitmask);   // counts when two meet, not for those that touch
    int getContactTestBitmask() const { return _contactTestBitmask; }
    void setContactTestBitmask(int bitmask);
    int getGroup() const { return _group; }
    void setGroup(int group);   // counts at once: below 0, what has the same one falls through each other
    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }

private:
    friend class PhysicsJoint;
    friend class PhysicsShape;
    friend class PhysicsWorld;

    /// A mass or moment: a default until shapes or the game bring their own.
    struct Inertia {
        float value;
        float const fallback = value;
        bool isDefault = true;
        void set(float newValue) { value = newValue, isDefault = false; }
        void add(float more);
    };

    void moveTo(const Vec2& position);   // with its node
    void moveNode();
    void reindex();
    void setOneOfMany(bool isOneOfMany);
    void syncMass();
    void syncSpace();
    void leaveSpace();

    Inertia _mass{1}, _moment{200};
    cpBody* _body;
    Node* _node = nullptr;
    PhysicsWorld* _world = nullptr;
    Vector<PhysicsShape*> _shapes;
    Vector<PhysicsJoint*> _joints;
    bool _dynamic = true, _enabled = true, _rotationEnabled = true, _gravityEnabled = true;
    bool _resting = false, _movingNode = false, _hasNewVelocity = false;
    bool _isOneOfMany = false;   // came to a full world, and the game hasn't moved it since
    float _velocityLimit = PHYSICS_INFINITY, _angularVelocityLimit = PHYSICS_INFINITY;
    float _linearDamping = 0, _angularDamping = 0;
    Vec2 _positionOffset, _wayPlaced;
    float _rotationOffset = 0;
    int _categoryBitmask = -1, _collisionBitmask = 0, _contactTestBitmask = -1, _group = 0, _tag = 0;
};

}
