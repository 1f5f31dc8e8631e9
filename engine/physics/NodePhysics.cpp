// The functions of Node and Scene that belong to physics. They are here because nodes must not depend on physics.
#include "engine/base/Complaint.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/node/Scene.h"

namespace cc {

namespace {

/// The nearest scene with a physics world, from the node upwards.
Scene* findPhysicsScene(Node& node)
{
    Scene* scene = node.getScene();
    while (scene && !scene->getPhysicsWorld()) scene = scene->getParent() ? scene->getParent()->getScene() : nullptr;
    return scene;
}

/// The scene whose physics world simulates the body.
Scene* getScene(const PhysicsBody& body) { return body.getWorld() ? &body.getWorld()->getScene() : nullptr; }

void complainOfIdleBody(Node& node)
{
    if (node.isRunning() && node.getPhysicsBody() && !findPhysicsScene(node))
        complain("A body doesn't move in a scene without physics: that needs cc.Scene:createWithPhysics");
}

void follow(Node& node, NodeChange change)
{
    const PhysicsBody* body = node.getPhysicsBody();
    switch (change) {
    case NodeChange::MOVED:
        if (!body->isMovingNode()) node.updatePhysicsBodyPosition(getScene(*body));
        break;
    case NodeChange::ROTATED:
        if (!body->isMovingNode()) node.updatePhysicsBodyRotation(getScene(*body));
        break;
    case NodeChange::ADDED:
        if (Scene* scene = findPhysicsScene(*node.getParent())) scene->addChildToPhysicsWorld(&node);
        break;
    case NodeChange::ENTERED: complainOfIdleBody(node); break;
    case NodeChange::REMOVED: PhysicsWorld::removeBodiesBelow(&node); break;
    case NodeChange::DESTROYED: node.setPhysicsBody(nullptr); break;
    }
}

}

// ---- nodes

PhysicsBody* Node::getPhysicsBody() const { return static_cast<PhysicsBody*>(_physicsBody.get()); }

void Node::setPhysicsBody(PhysicsBody* body)
{
    if (body == _physicsBody) return;
    const RefPtr keep(body);
    // Before getNode(), because this calls contact listeners, which may remove the body from its node.
    while (body && body->getWorld()) body->removeFromWorld();
    if (body && body->getNode()) body->getNode()->setPhysicsBody(nullptr);
    // In a loop, because contact listeners may set another body.
    while (_physicsBody && getPhysicsBody()->getWorld()) getPhysicsBody()->removeFromWorld();
    if (_physicsBody) getPhysicsBody()->setNode(nullptr);
    _physicsBody = body;
    if (!body) return;
    s_updateBodies = follow;
    body->setNode(this);
    markHoldingBodies();
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    Scene* scene = findPhysicsScene(*this);
    updatePhysicsBodyPosition(scene);
    updatePhysicsBodyRotation(scene);
    if (!scene) return complainOfIdleBody(*this);
    // Last, because this may call contact listeners of the body's former world, which may set another body.
    scene->getPhysicsWorld()->addBody(body);
}

void Node::updatePhysicsBodyPosition(Scene* scene)
{
    if (!_physicsBody) return;
    const bool elsewhere = scene && scene->getPhysicsWorld() && _parent && _parent != scene;
    getPhysicsBody()->setPosition(
        elsewhere ? scene->convertToNodeSpace(_parent->convertToWorldSpace(getPosition())) : getPosition());
}

void Node::updatePhysicsBodyRotation(Scene* scene)
{
    if (!_physicsBody) return;
    float rotation = _rotationSkewX;
    if (scene && scene->getPhysicsWorld())
        for (Node* node = _parent; node && node != scene; node = node->_parent) rotation += node->getRotation();
    getPhysicsBody()->setRotation(rotation);
}

// ---- scenes

Scene* Scene::createWithPhysics()
{
    return cc::create<Scene>([](Scene& scene) { return scene.initWithPhysics(); });
}

bool Scene::initWithPhysics()
{
    if (!Scene::init()) return false;
    _physicsWorld = PhysicsWorld::construct(*this);
    _updatePhysics = [world = _physicsWorld.get()](float delta) { world->update(delta); };
    schedulePhysics();
    return true;
}

void Scene::addChildToPhysicsWorld(Node* child)
{
    if (_physicsWorld) _physicsWorld->addBodiesBelow(child);
}

}
