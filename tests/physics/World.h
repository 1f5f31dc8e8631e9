#pragma once

#include "engine/base/Scheduler.h"
#include "engine/physics/EventListenerPhysicsContact.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/event/EventDispatcher.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

namespace test {

using namespace cc;

/// A running scene with physics, 200 by 200.
class World : public testing::Test {
protected:
    World() { stage.run(Scene::createWithPhysics()); }

    void pass(int frames, float seconds = 1 / 60.0f)   // doesn't draw
    {
        while (frames-- > 0) stage.director()->getScheduler()->update(seconds);
    }
    PhysicsWorld& world() { return *stage.scene()->getPhysicsWorld(); }
    Node* add(PhysicsBody* body, const Vec2& position, Node* parent = nullptr)
    {
        Node* node = Node::create();
        node->setPosition(position);
        node->setPhysicsBody(body);
        (parent ? parent : stage.scene())->addChild(node);
        return node;
    }
    PhysicsBody* addBox(float x, float y, float size = 20)
    {
        auto* body = PhysicsBody::createBox({size, size});
        add(body, {x, y});
        return body;
    }
    PhysicsBody* addGround(float y = 0)
    {
        auto* body = PhysicsBody::createEdgeSegment({-200, 0}, {400, 0});
        add(body, {0, y});
        return body;
    }
    /// Increases `count` whenever a contact begins. `count` must exist for as long as this world.
    void countContacts(int& count)
    {
        auto* listener = EventListenerPhysicsContact::create();
        listener->onContactBegin = [&count](PhysicsContact&) { return ++count > 0; };
        stage.director()->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    }

    Stage stage{200, 200};
};

inline testing::AssertionResult near(const Vec2& expected, const Vec2& actual, float tolerance = 0.001f)
{
    if (expected.distance(actual) <= tolerance) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "(" << actual.x << ", " << actual.y << ") instead of (" << expected.x << ", "
                                       << expected.y << ")";
}

}
