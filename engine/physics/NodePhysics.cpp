// The functions of Node and Scene that belong to physics. They are here because nodes must not depend on physics.
#include "engine/base/Complaint.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SpaceLock.h"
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

/// Moves the body to its node. The scene has its physics world, or is null.
void updatePosition(const Node& node, const Scene* scene)
{
    const Node* parent = node.getParent();
    const bool isNested = scene && parent && parent != scene;
    node.getPhysicsBody()->setPosition(
        isNested ? scene->convertToNodeSpace(parent->convertToWorldSpace(node.getPosition())) : node.getPosition());
}

void updateRotation(const Node& node, const Scene* scene)
{
    float rotation = node.getRotation();
    const Node* above = scene ? node.getParent() : nullptr;
    for (; above && above != scene; above = above->getParent()) rotation += above->getRotation();
    node.getPhysicsBody()->setRotation(rotation);
}

/// Adds the bodies of the node and its descendants to a world. This function and removeBodies can end contacts. The
/// lock postpones their events until the traversal is complete, because listeners may change the node tree.
void addBodies(Node& node, PhysicsWorld& world)
{
    const EventLock lock;
    if (PhysicsBody* body = node.getPhysicsBody()) {
        world.addBody(body);
        updatePosition(node, &world.getScene());   // the position also depends on the node's parents
        updateRotation(node, &world.getScene());
    }
    node.forEachChild([&](Node* child) { addBodies(*child, world); });
}

void removeBodies(const Node& node)
{
    const EventLock lock;
    if (PhysicsBody* body = node.getPhysicsBody()) body->removeFromWorld();
    node.forEachChild([&](const Node* child) {
        // During removeAllChildren, the list still contains children that have been removed.
        if (child->getParent() == &node) removeBodies(*child);
    });
}

void follow(Node& node, NodeChange change)
{
    const PhysicsBody* body = node.getPhysicsBody();
    switch (change) {
    case NodeChange::MOVED:
        if (!body) return complainOfIdleChildren(node);
        if (!body->isMovingNode()) updatePosition(node, getScene(*body));
        break;
    case NodeChange::ROTATED:
        if (!body->isMovingNode()) updateRotation(node, getScene(*body));
        break;
    case NodeChange::ADDED:
        if (Scene* scene = findPhysicsScene(*node.getParent())) addBodies(node, *scene->getPhysicsWorld());
        break;
    case NodeChange::ENTERED: complainOfIdleBody(node); break;
    case NodeChange::REMOVED: removeBodies(node); break;
    case NodeChange::DESTROYED: node.setPhysicsBody(nullptr); break;
    }
}

}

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
    updatePosition(*this, scene);
    updateRotation(*this, scene);
    if (!scene) return complainOfIdleBody(*this);
    // Last, because this may call contact listeners of the body's former world, which may set another body.
    scene->getPhysicsWorld()->addBody(body);
}

Scene* Scene::createWithPhysics()
{
    Scene* scene = create();
    scene->_physicsWorld = std::make_shared<PhysicsWorld>(*scene);
    scene->_updatePhysics = [world = scene->_physicsWorld.get()](float delta) { world->update(delta); };
    scene->schedulePhysics();
    return scene;
}

}
