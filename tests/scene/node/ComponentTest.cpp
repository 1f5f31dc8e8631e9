#include "engine/scene/node/Component.h"

#include "engine/scene/node/Node.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

struct Counter : Component {
    int updates = 0;
    std::function<void()> onUpdate;

    static Counter* create(const std::string& name)
    {
        auto* counter = createWithInit<Counter>();
        counter->setName(name);
        return counter;
    }
    void update(float) override
    {
        ++updates;
        if (onUpdate) onUpdate();
    }
};

TEST(ComponentTest, IsUpdatedWithItsNode)
{
    test::Stage stage;
    auto* node = Node::create();
    stage.scene()->addChild(node);
    EXPECT_FALSE(node->removeComponent("a"));
    RefPtr a = Counter::create("a"), b = Counter::create("b");
    EXPECT_TRUE(node->addComponent(a));
    EXPECT_TRUE(node->addComponent(b));
    EXPECT_FALSE(node->addComponent(Counter::create("a")));
    EXPECT_EQ(a, node->getComponent("a"));
    EXPECT_EQ(node, a->getOwner());
    stage.step();
    EXPECT_EQ(0, a->updates);

    node->scheduleUpdate();
    stage.step();
    EXPECT_EQ(1, b->updates);
    a->onUpdate = [&] { node->removeComponent("b"); };
    stage.step();
    EXPECT_EQ(2, a->updates);
    EXPECT_EQ(1, b->updates);
    EXPECT_EQ(nullptr, b->getOwner());

    node->removeAllComponents();
    node->addComponent(b);
    stage.step();
    EXPECT_EQ(1, b->updates);   // removeAllComponents has ended the updates of the node
}

}
