#pragma once

#include "engine/scene/node/Node.h"

namespace cc {

class PhysicsWorld;

/// The root of a node tree, as large as the window. The Director runs one scene at a time.
class Scene : public Node {
public:
    static Scene* create();
    Scene();
    ~Scene() override;
    bool init() override;
    std::string getDescription() const override;

    /// A transition enters and exits its two scenes itself. While it runs, listeners get no touches and no keys.
    virtual bool isTransition() const { return false; }
    Scene* getScene() override { return this; }
    void setScheduler(Scheduler* scheduler) override;   // also moves the physics world there
    void pause() override;                              // also pauses the physics world
    void resume() override;

    /// Called when a transition to another scene starts. The scene keeps running, but its listeners get no more events,
    /// or a game that is lost would be lost a second time. Ends when the scene is resumed.
    virtual void silence();
    bool isSilent() const { return _isSilent; }

    // ---- physics (engine/physics/NodePhysics.cpp)
    static Scene* createWithPhysics();
    PhysicsWorld* getPhysicsWorld() const { return _physicsWorld.get(); }

private:
    void schedulePhysics();

    std::shared_ptr<PhysicsWorld> _physicsWorld;   // unlike a unique_ptr, it can destroy a type that is only declared
    std::function<void(float)> _updatePhysics;
    bool _isSilent = false;
};

}
