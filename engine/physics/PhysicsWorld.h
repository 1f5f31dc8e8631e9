#pragma once

#include "engine/base/Vector.h"
#include "engine/math/Geometry.h"

#include <algorithm>
#include <functional>
#include <vector>

struct cpSpace;

namespace cc {

class DrawNode;
class PhysicsBody;
class PhysicsContact;
class PhysicsJoint;
class PhysicsShape;
class PhysicsWorld;
class Scene;

struct PhysicsRayCastInfo {
    PhysicsShape* shape;
    Vec2 start, end, contact, normal;
    float fraction;   // position of the contact on the ray: 0 at start, 1 at end
};

// Called for each shape that is found, until a call returns false.
using PhysicsQueryCallback = std::function<bool(PhysicsWorld&, PhysicsShape&)>;
using PhysicsRayCastCallback = std::function<bool(PhysicsWorld&, const PhysicsRayCastInfo&)>;

/// The bodies and joints of a scene. It moves them in each update of the scene, sends contact events, and finds shapes
/// by their position. Contact listeners and the callbacks of queries can change it: changes take effect when the step
/// or the query has ended.
///
/// The world advances in steps of about 1/240 s, so a frame has several of them. Contact functions are called once per
/// frame for each contact, and the values that they set apply to the whole frame.
class PhysicsWorld : public ScriptObject {
public:
    static constexpr int DEBUGDRAW_NONE = 0, DEBUGDRAW_SHAPE = 1, DEBUGDRAW_JOINT = 2, DEBUGDRAW_CONTACT = 4,
                         DEBUGDRAW_ALL = 7;

    explicit PhysicsWorld(Scene& scene);
    ~PhysicsWorld() override;
    Scene& getScene() const { return _scene; }
    void update(float delta);   // called by the scheduler in each frame
    bool isFrameOver() const;   // whether that has happened in the present frame

    void addBody(PhysicsBody* body);      // removes the body from its present world
    void removeBody(PhysicsBody* body);   // also destroys the joints of the body
    void removeBody(int tag) { removeBody(getBody(tag)); }
    void removeAllBodies();
    const Vector<PhysicsBody*>& getAllBodies() const { return _bodies; }
    PhysicsBody* getBody(int tag) const;

    void addJoint(PhysicsJoint* joint);
    void removeJoint(PhysicsJoint* joint, bool destroy = true);
    void removeAllJoints(bool destroy = true);

    /// Calls a function for each shape on a ray, from the nearest on, until it returns false.
    void rayCast(const PhysicsRayCastCallback& callback, const Vec2& start, const Vec2& end);
    void queryRect(const PhysicsQueryCallback& callback, const Rect& rect);
    void queryPoint(const PhysicsQueryCallback& callback, const Vec2& point);
    PhysicsShape* getShape(const Vec2& point) const;
    Vector<PhysicsShape*> getShapes(const Vec2& point) const;

    const Vec2& getGravity() const { return _gravity; }
    void setGravity(const Vec2& gravity);
    double getSpeed() const { return _speed; }
    /// Sets a factor for the time by which the world advances in a frame. 0 pauses the world. To advance by 1/60 s in
    /// each frame, set it to 1 / (60 * seconds), where `seconds` is the duration of the frame.
    void setSpeed(double speed);
    int getUpdateRate() const { return _updateRate; }
    void setUpdateRate(int rate);   // the world advances once in this number of frames
    int getDebugDrawMask() const { return _debugDrawMask; }
    void setDebugDrawMask(int mask);   // cc.PhysicsWorld.DEBUGDRAW_ALL shows all shapes and joints

    // ---- for bodies
    /// The duration of the single, long step to which games have tuned their jumps, in seconds. See ScriptVelocity. It
    /// is 1/60, unless setSpeed or setUpdateRate lets the world advance by more in each frame.
    double getLongStep() const
    {
        return std::clamp<double>(_usualFrameTime, 1 / 60.0, std::max(_speed * _updateRate, 1.0) / 60);
    }
    bool isInFrame() const { return _restOfFrame > 0; }   // while the world takes steps, and calls contact functions

private:
    friend class PhysicsBody;
    friend class PhysicsContact;
    friend class PhysicsJoint;
    friend class PhysicsShape;
    void advance();
    void checkGuidedMovements();
    void planMovements(int steps, double stepTime, double lateScale);
    void scaleImpulses(float stepTime);
    void step(float stepTime, int index, int usualSteps);
    void reportEndedContacts();
    void checkContactMasks(float delta);
    void countNewTile();
    void report(const Vector<PhysicsShape*>& shapes, const PhysicsQueryCallback& callback);
    void debugDraw();

    Scene& _scene;
    cpSpace* _space = nullptr;
    Vector<PhysicsBody*> _bodies;
    Vector<PhysicsJoint*> _joints;
    std::vector<RefPtr<PhysicsContact>> _endedContacts;   // not yet reported
    int _newTiles = 0;                                    // since countNewTile has balanced the tree of static shapes
    Vec2 _gravity;
    double _speed = 1;
    int _updateRate = 1;
    int _waitingFrames = 0;             // since the world has advanced
    float _waitingTime = 0;             // their duration, in seconds
    unsigned _frame = 0;                // the number of the present frame
    float _usualFrameTime = 0.1f;       // in seconds; high at first, so that slow devices begin with long steps
    float _lastStepTime = 1 / 240.0f;   // in seconds
    double _lastUpdate = -1;            // the scheduler's time then
    bool _hasComplained = false;        // about a movement through a wall
    float _timeForMasks = 3;            // in seconds, until checkContactMasks looks; infinite afterwards
    float _restOfFrame = 0;             // during the steps of a frame, the seconds until its end
    int _debugDrawMask = DEBUGDRAW_NONE;
    RefPtr<DrawNode> _debugNode;
};

}
