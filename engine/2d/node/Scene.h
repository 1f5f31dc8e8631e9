#pragma once

#include "engine/2d/node/Node.h"

namespace cc {

class PhysicsWorld;

/// The root of a tree that the Director runs. It covers the window.
class Scene : public Node {
public:
    static Scene* create();
    static Scene* createWithPhysics();
    Scene();
    ~Scene() override;
    bool init() override;
    bool initWithPhysics();
    std::string getDescription() const override;

    PhysicsWorld* getPhysicsWorld() const { return _physicsWorld.get(); }
    void addChildToPhysicsWorld(Node* child);   // with all that is below it
    /// A transition starts and stops its two scenes itself, and while it runs, nobody hears of fingers and keys.
    virtual bool isTransition() const { return false; }
    Scene* getScene() override { return this; }
    void setScheduler(Scheduler* scheduler) override;   // also the physics, as the next two
    void pause() override;
    void resume() override;

    /// The scene goes on, but nobody hears of what happens in it: a game that is lost would be lost once more. Ends when it
    /// comes back.
    virtual void silence();
    bool isSilent() const { return _isSilent; }

private:
    void schedulePhysics();

    std::unique_ptr<PhysicsWorld> _physicsWorld;
    bool _isSilent = false;
};

}
