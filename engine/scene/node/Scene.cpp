#include "engine/scene/node/Scene.h"

#include "engine/base/Scheduler.h"
#include "engine/base/StringUtils.h"
#include "engine/math/View.h"
#include "engine/scene/event/EventDispatcher.h"

namespace cc {

Scene* Scene::create() { return createWithInit<Scene>(); }

Scene::Scene()
{
    _ignoreAnchorPointForPosition = true;
    _anchorPoint = Vec2::ANCHOR_MIDDLE;
}

Scene::~Scene()
{
    if (_physicsWorld) _scheduler->forget(_physicsWorld.get());
}

bool Scene::init()
{
    setContentSize(View::size);
    return true;
}

/// The physics world is a scheduler target of its own, so that unscheduling the scene's updates doesn't stop it.
void Scene::schedulePhysics() { _scheduler->schedulePerFrame(_updatePhysics, _physicsWorld.get(), 0, !_running); }

std::string Scene::getDescription() const { return StringUtils::format("<Scene | tag = %d>", _tag); }

void Scene::setScheduler(Scheduler* scheduler)
{
    if (!scheduler || scheduler == _scheduler) return;
    if (_physicsWorld) _scheduler->forget(_physicsWorld.get());
    Node::setScheduler(scheduler);
    if (_physicsWorld) schedulePhysics();
}

void Scene::pause()
{
    Node::pause();
    if (_physicsWorld) _scheduler->pauseTarget(_physicsWorld.get());
}

void Scene::resume()
{
    Node::resume();
    _isSilent = false;
    if (_physicsWorld) _scheduler->resumeTarget(_physicsWorld.get());
}

void Scene::silence()
{
    _eventDispatcher->pauseEventListenersForTarget(this, true);
    _isSilent = true;   // also stops contact events, which listeners without a node would still get
}

}
