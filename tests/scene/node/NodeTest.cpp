#include "engine/scene/node/Node.h"

#include "engine/base/Scheduler.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/node/LayerColor.h"
#include "tests/base/FakeScriptEngine.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

std::string happened;

/// Writes the events of its life cycle, and its drawing, to `happened`.
class Witness : public Node {
public:
    static Witness* create(const std::string& name, int localZOrder = 0)
    {
        auto* node = createWithInit<Witness>();
        node->name = name;
        node->_setLocalZOrder(localZOrder);
        return node;
    }

    std::string name;
    std::function<void()> onEntered, onExited, onCleanedUp;

    void onEnter() override
    {
        Node::onEnter();
        say("+", onEntered);
    }
    void onEnterTransitionDidFinish() override
    {
        Node::onEnterTransitionDidFinish();
        say("!", nullptr);
    }
    void onExitTransitionDidStart() override
    {
        Node::onExitTransitionDidStart();
        say("~", nullptr);
    }
    void onExit() override
    {
        Node::onExit();
        say("-", onExited);
    }
    void cleanup() override
    {
        Node::cleanup();
        say("x", onCleanedUp);
    }
    using Node::draw;
    void draw(Renderer*, const Mat4&, bool) override { say("", nullptr); }

private:
    void say(const char* what, const std::function<void()>& then)
    {
        happened += what + name + " ";
        if (then) then();
    }
};

class NodeTest : public testing::Test {
protected:
    NodeTest() { happened.clear(); }
    std::string whatHappened() { return std::exchange(happened, ""); }
    std::string drawn()
    {
        happened.clear();
        stage.step();
        return whatHappened();
    }

    test::Stage stage{100, 100};
    Scene* scene = stage.scene();
};

TEST_F(NodeTest, DrawsByZOrderAndThenByOrderOfArrival)
{
    auto* parent = Witness::create("parent");
    auto* hidden = Witness::create("hidden");
    hidden->setVisible(false);
    scene->addChild(parent);
    for (Node* child : std::initializer_list<Node*>{Witness::create("top", 1), hidden, Witness::create("a"),
             Witness::create("below", -1), Witness::create("b"), Witness::create("lowest", -2)})
        parent->addChild(child);
    EXPECT_EQ("lowest below parent a b top ", drawn());

    parent->addChild(Witness::create("c"));
    hidden->setVisible(true);
    EXPECT_EQ("lowest below parent hidden a b c top ", drawn());

    parent->reorderChild(hidden, 0);
    EXPECT_EQ("lowest below parent a b c hidden top ", drawn());
    hidden->setLocalZOrder(-1);
    EXPECT_EQ("lowest below hidden parent a b c top ", drawn());
}

TEST_F(NodeTest, DrawsNewNodesInFrontAfterBillionsOfChanges)
{
    struct Late : Node {
        static void advance() { s_globalOrderOfArrival = std::numeric_limits<int>::max(); }
    };
    auto* parent = Node::create();
    scene->addChild(parent);
    Late::advance();
    for (const char* name : {"a", "b", "c"}) parent->addChild(Witness::create(name));
    EXPECT_EQ("a b c ", drawn());
}

TEST_F(NodeTest, CoversItsSiblingsWithAHigherPositionZ)
{
    auto* card = LayerColor::create(Color4B::RED);
    scene->addChild(card);
    scene->addChild(LayerColor::create(Color4B::GREEN));
    stage.step();
    EXPECT_EQ(Color4B::GREEN, stage.pixel(50, 50));
    card->setPositionZ(1);
    stage.step();
    EXPECT_EQ(Color4B::RED, stage.pixel(50, 50));
}

TEST_F(NodeTest, SendsLifeCycleEvents)
{
    auto* parent = Witness::create("p");
    auto* child = Witness::create("c");
    parent->addChild(child);
    EXPECT_EQ("", whatHappened());
    scene->addChild(parent);
    EXPECT_EQ("+c +p !c !p ", whatHappened());

    RefPtr late = Witness::create("l");
    parent->addChild(late);
    EXPECT_EQ("+l !l ", whatHappened());
    parent->removeChild(late, false);
    EXPECT_EQ("~l -l ", whatHappened());
    EXPECT_FALSE(late->isRunning());

    scene->removeChild(parent);
    EXPECT_EQ("~c ~p -c -p xc xp ", whatHappened());
}

/// Each node gets each event once, and no event after it was removed.
TEST_F(NodeTest, SendsEachEventOnceWhileHandlersChangeTheTree)
{
    FakeScriptEngine scripts;
    std::function<void(const std::string&)> then;
    scripts.onEvent = [&](const ScriptEvent& event) {
        const auto& [node, action] = std::get<NodeScriptData>(event);
        const std::string text{"+-!~x"[int(action)], char(node->getTag())};
        happened += text + " ";
        then(text);
        return 0;
    };
    RefPtr<Node> parent, a, b;
    const struct {
        const char *what, *when;
        std::function<void()> act;
        const char* expected;
    } cases[] = {
        {"a sibling is removed", "!a", [&] { b->removeFromParent(); }, "+a +b +p !a ~b -b xb !p ~a ~p -a -p xp xa "},
        {"a sibling is moved", "!a", [&] { a->addChild(b); }, "+a +b +p !a ~b -b +b !b !p ~b ~a ~p -b -a -p xp xa xb "},
        {"a sibling is put anew", "!a", [&] { parent->addChild(b); },
            "+a +b +p !a ~b -b +b !b !p ~a ~b ~p -a -b -p xp xa xb "},
        {"the parent is removed", "!a", [&] { parent->removeFromParent(); }, "+a +b +p !a ~a ~b ~p -a -b -p xp xa xb "},
        {"a sibling leaves early", "~a", [&] { b->removeFromParent(); },
            "+a +b +p !a !b !p ~a ~b -b xb ~p -a -p xp xa "},
        {"one leaves that knows", "~b", [&] { a->removeFromParent(); },
            "+a +b +p !a !b !p ~a ~b -a xa ~p -b -p xp xb "},
    };
    for (auto& [what, when, act, expected] : cases) {
        for (auto [node, tag] : {std::pair(&parent, 'p'), {&a, 'a'}, {&b, 'b'}}) {
            *node = Node::create();
            (*node)->setTag(tag);
            (*node)->_scriptID = 1;
            if (tag != 'p') parent->addChild(*node);
        }
        then = [&, done = false](const std::string& text) mutable {
            if (text == when && !std::exchange(done, true)) act();
        };
        scene->addChild(parent);
        parent->removeFromParent();
        EXPECT_EQ(expected, whatHappened()) << what;
    }
}

TEST_F(NodeTest, AllowsHandlersToChangeTheTree)
{
    Witness *parent, *a, *b, *c;
    struct {
        const char* what;
        std::function<void()> prepare, act;
        std::string left;
    } const cases[]{
        {"exit removes a sibling", [&] { b->onExited = [&] { a->removeFromParent(); }; },
            [&] { b->removeFromParent(); }, "c"},
        {"exit removes itself again", [&] { a->onExited = [&] { a->removeFromParent(); }; },
            [&] { a->removeFromParent(); }, "bc"},
        {"exit of all adds one", [&] { b->onExited = [&] { parent->addChild(Witness::create("n")); }; },
            [&] { parent->removeAllChildren(); }, "n"},
        {"cleanup of all removes siblings", [&] { a->onCleanedUp = [&] { parent->removeAllChildren(); }; },
            [&] { parent->removeAllChildren(); }, ""},
        {"enter removes itself", [&] { b->onEntered = [&] { b->removeFromParent(); }; }, [] {}, "ac"},
        {"enter removes and adds siblings",
            [&] {
                a->onEntered = [&] {
                    b->removeFromParent();
                    parent->addChild(Witness::create("n"));
                };
            },
            [] {}, "acn"},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.what);
        RefPtr keep = parent = Witness::create("p");
        for (auto [node, name] : {std::pair(&a, "a"), {&b, "b"}, {&c, "c"}}) {
            *node = Witness::create(name);
            parent->addChild(*node);
        }
        test.prepare();
        scene->addChild(parent);
        test.act();

        std::string left;
        for (Node* child : parent->getChildren()) {
            left += static_cast<Witness*>(child)->name;
            EXPECT_TRUE(child->isRunning()) << left;
        }
        EXPECT_EQ(test.left, left);
        parent->removeFromParent();
    }
}

TEST_F(NodeTest, HasOneParentAndNoCycle)
{
    auto *first = Node::create(), *second = Node::create(), *child = Node::create();
    scene->addChild(first);
    first->addChild(child, 3, 7);
    second->addChild(child);
    EXPECT_EQ(0, first->getChildrenCount());
    EXPECT_EQ(second, child->getParent());
    EXPECT_EQ(child, second->getChildByTag(7));
    EXPECT_EQ(3, child->getLocalZOrder());
    EXPECT_FALSE(child->isRunning());

    for (Node* impossible : {(Node*)nullptr, child, second}) child->addChild(impossible);
    EXPECT_EQ(0, child->getChildrenCount());
}

TEST_F(NodeTest, RemovesItsTimersAndListenersWhenItIsDestroyed)
{
    struct Sleeper : Witness {
        void update(float) override { happened += "updated "; }
    };
    {
        auto node = makeRef<Sleeper>();
        node->scheduleUpdate();
        node->schedule(selector(&Sleeper::update));
        node->getEventDispatcher()->addEventListenerWithSceneGraphPriority(EventListenerKeyboard::create(), node);
        node->resume();
    }
    stage.steps(2);
    EXPECT_EQ("", whatHappened());
}

TEST_F(NodeTest, SendsEventsOnlyToScriptsWithAHandler)
{
    FakeScriptEngine scripts;
    scripts.onEvent = [](const ScriptEvent& event) {
        happened += std::to_string(int(std::get<NodeScriptData>(event).action));
        return 0;
    };
    auto *known = Node::create(), *unknown = Node::create();
    known->_scriptID = 1;
    unknown->addChild(known);
    scene->addChild(unknown);
    unknown->removeFromParent();
    EXPECT_EQ("02314", whatHappened());
}

TEST_F(NodeTest, ConvertsCoordinates)
{
    struct {
        const char* what;
        std::function<void(Node&)> change;
        Vec2 lowerLeft, upperRight;   // corners of its 20 x 10 box, in the parent's coordinates
    } const cases[]{
        {"anchor in the middle", [](Node&) {}, {90, 45}, {110, 55}},
        {"placed by its corner", [](Node& n) { n.ignoreAnchorPointForPosition(true); }, {100, 50}, {120, 60}},
        {"turned clockwise", [](Node& n) { n.setRotation(90); }, {95, 60}, {105, 40}},
        {"scaled", [](Node& n) { n.setScale(2, 3); }, {80, 35}, {120, 65}},
        {"skewed", [](Node& n) { n.setSkewY(45); }, {85, 45}, {115, 55}},
        {"turned in one axis", [](Node& n) { n.setRotationSkewX(45); }, {86.46447f, 46.46447f},
            {113.53553f, 53.53553f}},
        {"opened like a door",
            [](Node& n) {
                n.setRotation3D({0, 60, 0});
            },
            {90, 45}, {100, 55}},
        {"nodding",
            [](Node& n) {
                n.setRotation3D({60, 0, 0});
            },
            {90, 45}, {110, 50}},
        {"with an additional transform",
            [](Node& n) {
                n.setAdditionalTransform({1, 0, 0, 1, 5, 6});
            },
            {95, 51}, {115, 61}},
        {"with a matrix of its own", [](Node& n) { n.setNodeToParentTransform(Mat4::IDENTITY); }, {0, 0}, {20, 10}},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.what);
        auto* node = Node::create();
        node->setContentSize({20, 10});
        node->setAnchorPoint({0.5f, 0.5f});
        node->setPosition(100, 50);
        test.change(*node);

        const auto expectNear = [](const Vec2& expected, const Vec2& point) {
            EXPECT_NEAR(expected.x, point.x, 1e-4f);
            EXPECT_NEAR(expected.y, point.y, 1e-4f);
        };
        expectNear(test.lowerLeft, node->convertToWorldSpace({0, 0}));
        expectNear(test.upperRight, node->convertToWorldSpace({20, 10}));
        expectNear({3, 4}, node->convertToNodeSpace(node->convertToWorldSpace({3, 4})));
    }
}

TEST_F(NodeTest, GetsNoTouchesAtScaleZero)
{
    auto* node = Node::create();
    node->setContentSize({20, 10});
    node->setScale(0);
    EXPECT_FALSE(Rect(0, 0, 20, 10).containsPoint(node->convertToNodeSpace({5, 5})));
}

TEST_F(NodeTest, KeepsItsTransformAfterASeparateVisit)
{
    struct Mover : Node {
        Vec2 drawnAt;
        void draw(Renderer*, const Mat4& transform, bool) override { drawnAt = {transform.m[12], transform.m[13]}; }
    };
    auto* parent = Node::create();
    auto* node = createWithInit<Mover>();
    parent->setPosition(30, 40);
    parent->addChild(node);
    scene->addChild(parent);
    stage.step();
    EXPECT_EQ(Vec2(30, 40), node->drawnAt);
    node->Node::visit();
    EXPECT_EQ(Vec2(0, 0), node->drawnAt);
    stage.step();
    EXPECT_EQ(Vec2(30, 40), node->drawnAt);
}

TEST_F(NodeTest, CascadesColorAndOpacity)
{
    auto *parent = Node::create(), *child = Node::create();
    parent->setOpacity(128);
    parent->setColor({255, 128, 0});
    child->setOpacity(100);
    child->setColor({100, 100, 100});
    parent->addChild(child);
    EXPECT_EQ(100, child->getDisplayedOpacity());

    parent->setCascadeOpacityEnabled(true);
    parent->setCascadeColorEnabled(true);
    EXPECT_EQ(50, child->getDisplayedOpacity());
    EXPECT_EQ(Color3B(100, 50, 0), child->getDisplayedColor());
    EXPECT_EQ(100, child->getOpacity());

    Node::create()->addChild(child);   // the child loses the colour and the opacity of its former parent
    EXPECT_EQ(100, child->getDisplayedOpacity());
    EXPECT_EQ(Color3B(100, 100, 100), child->getDisplayedColor());

    parent->addChild(child);
    EXPECT_EQ(50, child->getDisplayedOpacity());
    parent->setCascadeOpacityEnabled(false);
    EXPECT_EQ(100, child->getDisplayedOpacity());
}

}
