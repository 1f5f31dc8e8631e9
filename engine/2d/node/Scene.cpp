#include "engine/2d/node/Scene.h"

#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/physics/ChipmunkGuard.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"

namespace cc {

Scene* Scene::create() { return createWithInit<Scene>(); }

Scene* Scene::createWithPhysics()
{
    return cc::create<Scene>([](Scene& scene) { return scene.initWithPhysics(); });
}

Scene::Scene()
{
    _ignoreAnchorPointForPosition = true;
    _anchorPoint = Vec2::ANCHOR_MIDDLE;
}

Scene::~Scene() = default;

bool Scene::init()
{
    setContentSize(Director::getInstance()->getWinSize());
    return true;
}

bool Scene::initWithPhysics()
{
    if (!Scene::init()) return false;
    _physicsWorld = PhysicsWorld::construct(*this);
    scheduleUpdate();
    return _physicsWorld != nullptr;
}

std::string Scene::getDescription() const { return StringUtils::format("<Scene | tag = %d>", _tag); }

void Scene::addChildToPhysicsWorld(Node* child)
{
    if (!_physicsWorld) return;
    const ChipmunkGuard guard;   // bodies may leave another world, whose listeners hear of it after the walk
    if (auto* body = child->getPhysicsBody()) {
        _physicsWorld->addBody(body);
        child->updatePhysicsBodyPosition(this);   // it may stand below a parent that is elsewhere
        child->updatePhysicsBodyRotation(this);
    }
    child->forEachChild([this](Node* below) { addChildToPhysicsWorld(below); });
}

void Scene::update(float delta)
{
    const RefPtr keep(this);   // the script may remove a scene that lies in another one
    Node::update(delta);
    if (_physicsWorld) _physicsWorld->update(delta);
}

}
