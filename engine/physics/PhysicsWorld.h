#pragma once

#include "engine/base/Vector.h"
#include "engine/math/Geometry.h"

#include <functional>
#include <memory>

struct cpSpace;

namespace cc {

class Node;
class PhysicsBody;
class PhysicsDebugDraw;
class PhysicsJoint;
class PhysicsShape;
class PhysicsWorld;
class Scene;

struct PhysicsRayCastInfo {
    PhysicsShape* shape;
    Vec2 start, end, contact, normal;
    float fraction;   // of the way from start to end
};

// Called for each shape found, until one answers false.
using PhysicsQueryCallback = std::function<bool(PhysicsWorld&, PhysicsShape&)>;
using PhysicsRayCastCallback = std::function<bool(PhysicsWorld&, const PhysicsRayCastInfo&)>;

/// The bodies and joints of a scene. It moves them with the scene's update, tells listeners of contacts, and answers
/// what is where. Listeners and queries may change it: that takes effect when the step or query has ended.
class PhysicsWorld : public ScriptObject {
public:
    static constexpr int DEBUGDRAW_NONE = 0, DEBUGDRAW_SHAPE = 1, DEBUGDRAW_JOINT = 2, DEBUGDRAW_CONTACT = 4,
                         DEBUGDRAW_ALL = 7;

    static std::unique_ptr<PhysicsWorld> construct(Scene& scene);
    ~PhysicsWorld() override;
    Scene& getScene() const { return _scene; }
    void update(float delta);

    void addBody(PhysicsBody* body);      // takes it out of another world
    void removeBody(PhysicsBody* body);   // destroys its joints
    void removeBody(int tag);
    void removeAllBodies();
    void addBodiesBelow(Node* node);             // with its own
    static void removeBodiesBelow(Node* node);   // from whatever world they are in
    const Vector<PhysicsBody*>& getAllBodies() const { return _bodies; }
    PhysicsBody* getBody(int tag) const;

    void addJoint(PhysicsJoint* joint);
    void removeJoint(PhysicsJoint* joint, bool destroy = true);
    void removeAllJoints(bool destroy = true);
    const Vector<PhysicsJoint*>& getAllJoints() const { return _joints; }

    void rayCast(const PhysicsRayCastCallback& callback, const Vec2& start, const Vec2& end);   // the nearest hit first
    void queryRect(const PhysicsQueryCallback& callback, const Rect& rect);
    void queryPoint(const PhysicsQueryCallback& callback, const Vec2& point);
    PhysicsShape* getShape(const Vec2& point) const;
    Vector<PhysicsShape*> getShapes(const Vec2& point);

    const Vec2& getGravity() const { return _gravity; }
    void setGravity(const Vec2& gravity);
    double getSpeed() const { return _speed; }
    void setSpeed(double speed);   // a factor for time: 1 / 60 / seconds makes all steps equally long
    int getUpdateRate() const { return _updateRate; }
    void setUpdateRate(int rate);   // frames a step
    int getDebugDrawMask() const { return _debugDrawMask; }
    void setDebugDrawMask(int mask);

private:
    friend class PhysicsBody;
    friend class PhysicsJoint;
    friend class PhysicsShape;
    explicit PhysicsWorld(Scene& scene);
    void debugDraw();
    void expect(PhysicsShape* shape);
    void takeNewShapes() const;

    Scene& _scene;
    cpSpace* _space;
    Vector<PhysicsBody*> _bodies;
    Vector<PhysicsJoint*> _joints;
    mutable Vector<PhysicsShape*> _newShapes;   // which enter the space when somebody asks what is where
    Vec2 _gravity;
    double _speed = 1;
    int _updateRate = 1;
    int _framesSinceStep = 0;
    float _timeSinceStep = 0;
    int _debugDrawMask = DEBUGDRAW_NONE;
    std::unique_ptr<PhysicsDebugDraw> _debugDraw;
};

}
