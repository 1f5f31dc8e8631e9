// The functions of Node and Scene that belong to physics. They are here because nodes must not depend on physics.
#include "engine/base/Complaint.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/node/Scene.h"

#include <algorithm>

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

/// Logs a movement without an effect: all children have bodies, which stay where they are. If there are other children,
/// the game may want to move only these, such as the scenery of an endless level.
void complainOfIdleChildren(const Node& node)
{
    const auto staysBehind = [&](const Node* child) {
        const PhysicsBody* body = child->getPhysicsBody();
        return body && body->getWorld() && getScene(*body) != &node;
    };
    if (!node.getChildren().empty() && std::ranges::all_of(node.getChildren(), staysBehind))
        complain("Bodies don't move along with their parent: move each of them, or the whole scene");
}

void follow(Node& node, NodeChange change)
{
    const PhysicsBody* body = node.getPhysicsBody();
    switch (change) {
    case NodeChange::MOVED:
        if (!body) return complainOfIdleChildren(node);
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
