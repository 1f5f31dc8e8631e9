#include "engine/scene/node/LayerColor.h"
#include "engine/ui/Button.h"
#include "engine/ui/Helper.h"
#include "engine/ui/layout/Layout.h"
#include "tests/ui/WidgetStage.h"

using namespace cc;
using namespace cc::ui;

namespace {

class WidgetTest : public WidgetStage {
protected:
    Layout* panel(const Size& size, Node* parent = nullptr, const Vec2& position = Vec2::ZERO)
    {
        auto* panel = Layout::create();
        panel->setSize(size);
        panel->setPosition(position);
        (parent ? parent : stage.scene())->addChild(panel);
        return panel;
    }
    void listen(Widget* widget, char name)
    {
        widget->addTouchEventListener([this, name](Ref*, Widget::TouchEventType type) {
            events += {name, "bmec"[int(type)]};
        });
    }
    std::string takeEvents() { return std::exchange(events, {}); }

    std::string events;   // the name of each widget and its event: b, m, e and c for began, moved, ended and canceled
};

TEST_F(WidgetTest, ReportsTouches)
{
    auto* widget = panel({50, 50});
    listen(widget, 'w');
    stage.tap(25, 25);
    EXPECT_EQ("wbwe", takeEvents());
    stage.touchBegan(25, 25);
    EXPECT_TRUE(widget->isHighlighted());
    stage.touchMoved(60, 25);
    EXPECT_FALSE(widget->isHighlighted());
    stage.touchMoved(30, 25);
    EXPECT_TRUE(widget->isHighlighted());
    stage.touchMoved(60, 25);
    stage.touchEnded(60, 25);
    EXPECT_EQ("wbwmwmwmwc", takeEvents());
    stage.touchBegan(25, 25);
    stage.touchCancelled(25, 25);
    EXPECT_EQ("wbwc", takeEvents());
    EXPECT_FALSE(widget->isHighlighted());
}

TEST_F(WidgetTest, ReportsTheEndOfADragByItsHandler)
{
    auto* card = put(Button::create("r", "", "", frame), 30, 100);
    std::string events;
    card->addTouchEventListener([&](Ref*, Widget::TouchEventType type) {
        events += "bmec"[int(type)];
        if (type == Widget::TouchEventType::MOVED) card->setPosition(card->getTouchMovePos());
    });
    drag({30, 100}, {170, 100}, 2);
    EXPECT_EQ("bmme", events);
}

TEST_F(WidgetTest, HandlesEachTouchSeparately)
{
    auto* widget = panel({50, 50});
    listen(widget, 'w');
    stage.touchBegan(25, 25, 0);
    for (int i = 1; i < 8; ++i) {   // two thumbs tap in turn
        stage.touchBegan(25, 25, i % 2);
        stage.touchEnded(25, 25, 1 - i % 2);
        EXPECT_EQ("wbwe", std::exchange(events, "").substr(i == 1 ? 2 : 0));
        EXPECT_TRUE(widget->isHighlighted());
    }
    stage.touchBegan(30, 30, 0);   // this touch leaves the widget, so it isn't a tap
    stage.touchMoved(60, 30, 0);
    EXPECT_TRUE(widget->isHighlighted());
    stage.touchEnded(60, 30, 0);
    EXPECT_EQ("wbwmwc", takeEvents());
    stage.touchMoved(20, 25, 1);
    EXPECT_EQ(Vec2(25, 25), widget->getTouchStartPos());
    stage.touchEnded(20, 25, 1);
    EXPECT_EQ("wmwe", takeEvents());
    EXPECT_FALSE(widget->isHighlighted());
}

TEST_F(WidgetTest, TakesTouchesOnlyIfItIsVisibleAndEnabled)
{
    auto* behind = panel({200, 200});
    auto* outer = panel({100, 100});
    auto* inner = panel({100, 100}, outer);
    auto* button = panel({200, 50}, inner);
    listen(behind, 'B');
    listen(button, 'b');
    const auto tapped = [&](float x = 25) {
        stage.tap(x, 25);
        return takeEvents();
    };
    EXPECT_EQ("bbbe", tapped());
    EXPECT_EQ("bbbe", tapped(150));
    outer->setClippingEnabled(true);
    EXPECT_EQ("bbbe", tapped());
    EXPECT_EQ("BbBe", tapped(150)) << "outside of the clipping parent";
    outer->setVisible(false);
    EXPECT_TRUE(button->clippingParentAreaContainPoint({25, 25}));
    EXPECT_FALSE(button->clippingParentAreaContainPoint({150, 25}));
    outer->setVisible(true);

    struct {
        const char* what;
        std::function<void(bool)> set;
    } const cases[]{
        {"itself disabled", [&](bool on) { button->setEnabled(on); }},
        {"the panel around it disabled", [&](bool on) { outer->setEnabled(on); }},
        {"itself hidden", [&](bool on) { button->setVisible(on); }},
        {"the panel around it hidden", [&](bool on) { outer->setVisible(on); }},
        {"touches switched off", [&](bool on) { button->setTouchEnabled(on); }},
    };
    for (const auto& [what, set] : cases) {
        inner->setTouchEnabled(false);
        outer->setTouchEnabled(false);
        set(false);
        EXPECT_EQ("BbBe", tapped()) << what;
        set(true);
        EXPECT_EQ("bbbe", tapped()) << what;
    }

    // If the button is in a plain node, the widget directly above that node may be disabled.
    auto* node = Node::create();
    outer->addChild(node);
    button->removeFromParentAndCleanup(false);
    node->addChild(button);
    outer->setEnabled(false);
    EXPECT_EQ("bbbe", tapped());
}

TEST_F(WidgetTest, SurvivesHandlersThatRemoveIt)
{
    for (const auto type : {Widget::TouchEventType::BEGAN, Widget::TouchEventType::MOVED, Widget::TouchEventType::ENDED,
             Widget::TouchEventType::CANCELED}) {
        auto* dialog = panel({100, 100});
        auto* button = Button::create("r", "g", "b", frame);
        button->setPosition(Vec2(50, 50));
        dialog->addChild(button);
        button->addTouchEventListener([&](Ref*, Widget::TouchEventType event) {
            if (event == type && dialog) std::exchange(dialog, nullptr)->removeFromParent();
        });
        drag({50, 50}, {52, 52}, 2);
        drag({50, 50}, {99, 99}, 2);
        EXPECT_FALSE(dialog);
        stage.step();
    }
}

TEST_F(WidgetTest, FollowsTheSizeOfItsParent)
{
    auto* parent = panel({100, 50});
    auto* child = panel({}, parent);
    child->setSizeType(Widget::SizeType::PERCENT);
    child->setSizePercent({0.5f, 0.5f});
    child->setPositionType(Widget::PositionType::PERCENT);
    child->setPositionPercent({0.5f, 0.2f});
    EXPECT_EQ(Size(50, 25), child->getSize());
    EXPECT_EQ(Vec2(50, 10), child->getPosition());
    auto* fixed = panel({20, 20}, parent, {10, 10});

    parent->setSize({100, 0});   // a collapsed panel
    EXPECT_EQ(Size(50, 0), child->getSize());
    parent->setSize({200, 100});
    EXPECT_EQ(Size(100, 50), child->getSize());
    EXPECT_EQ(Vec2(100, 20), child->getPosition());
    EXPECT_EQ(Size(20, 20), fixed->getSize());
    EXPECT_EQ(Vec2(0.05f, 0.1f), fixed->getPositionPercent());
    EXPECT_EQ(Vec2(0.1f, 0.2f), fixed->getSizePercent());

    parent->setSize({0, 100});
    child->setPosition(Vec2(10, 10));
    EXPECT_EQ(Vec2::ZERO, child->getPositionPercent());

    RefPtr alone = Widget::create();
    alone->updateSizeAndPosition();   // has no effect without a parent
    EXPECT_EQ(Size::ZERO, alone->getSize());
}

TEST_F(WidgetTest, FadesWithItsChildren)
{
    auto* outer = panel({100, 100});
    auto* button = Button::create("w", "", "", frame);
    button->setPosition(Vec2(50, 50));
    outer->addChild(button);
    const Vec2 middle(50, 50);

    button->setColor(Color3B::RED);
    EXPECT_EQ("r", look({middle}));
    button->setCascadeColorEnabled(true);
    EXPECT_EQ("r", look({middle})) << "its own parts are not tinted twice";
    outer->setColor(Color3B::BLACK);
    EXPECT_EQ("r", look({middle}));
    outer->setCascadeColorEnabled(true);
    EXPECT_EQ(".", look({middle}));
    outer->setCascadeColorEnabled(false);
    EXPECT_EQ("r", look({middle}));

    outer->setCascadeOpacityEnabled(true);
    outer->setOpacity(0);
    button->addChild(LayerColor::create(Color4B::WHITE, 40, 20));
    button->setCascadeOpacityEnabled(true);
    EXPECT_EQ(".", look({middle}));
}

TEST_F(WidgetTest, IsCopiedWithTheWidgetsInIt)
{
    auto* dialog = panel({100, 100});
    dialog->setLayoutType(Layout::Type::VERTICAL);
    auto* button = Button::create("r", "", "", frame);
    button->setName("ok");
    button->setTag(3);
    button->setActionTag(4);
    button->setRotation(30);
    button->setOpacity(100);
    button->setTitleText("OK");
    button->setTitleColor(Color3B::GREEN);
    button->setTitleFontSize(17);
    listen(button, 'b');
    dialog->addChild(button);
    button->findLayoutParameter<LinearLayoutParameter>()->setMargin({.top = 5});
    dialog->addChild(Node::create());   // not a widget, so it isn't copied

    const RefPtr copy = dialog->clone();
    dialog->removeFromParent();
    put(copy.get(), 0, 0);
    stage.step();
    ASSERT_EQ(1, copy->getChildrenCount());
    auto* copied = dynamic_cast<Button*>(Helper::seekWidgetByName(copy, "ok"));
    ASSERT_TRUE(copied);
    EXPECT_EQ(copied, Helper::seekWidgetByTag(copy, 3));
    EXPECT_EQ(copied, Helper::seekActionWidgetByActionTag(copy, 4));
    EXPECT_EQ(30, copied->getRotation());
    EXPECT_EQ(100, copied->getOpacity());
    EXPECT_EQ("OK", copied->getTitleText());
    EXPECT_EQ(Color3B::GREEN, copied->getTitleColor());
    EXPECT_EQ(17, copied->getTitleFontSize());
    EXPECT_EQ(Vec2(20, 85), copied->getPosition());
    EXPECT_EQ(Size(40, 20), copied->getSize());
    stage.tap(20, 85);
    EXPECT_EQ("bbbe", takeEvents());
}

TEST_F(WidgetTest, IsFoundInATree)
{
    auto* root = panel({100, 100});
    auto* first = panel({}, root);
    auto* deep = panel({}, first);
    auto* second = panel({}, root);
    auto* plain = Node::create();
    root->addChild(plain);
    panel({}, plain)->setName("hidden");
    deep->setTag(7);
    second->setTag(7);
    EXPECT_EQ(deep, Helper::seekWidgetByTag(root, 7));
    EXPECT_EQ(root, Helper::seekWidgetByName(root, "default"));
    EXPECT_FALSE(Helper::seekWidgetByName(root, "hidden"));
    EXPECT_FALSE(Helper::seekWidgetByName(nullptr, "default"));
}

TEST_F(WidgetTest, DrawsItsPartsBelowItsChildren)
{
    RefPtr node = ProtectedNode::create();
    put(node.get(), 0, 0);
    const auto layer = [](const Color4B& color) { return LayerColor::create(color, 50, 50); };
    const auto seen = [this] { return look({{25, 25}}); };
    auto* part = layer(Color4B::RED);
    node->addProtectedChild(layer(Color4B::WHITE), -1);
    node->addProtectedChild(part);
    EXPECT_EQ("r", seen());
    auto* child = layer(Color4B::GREEN);
    node->addChild(child);
    EXPECT_EQ("g", seen());
    child->setLocalZOrder(-1);
    EXPECT_EQ("r", seen());
    node->reorderProtectedChild(part, -2);
    EXPECT_EQ("w", seen());
    node->removeAllChildren();
    EXPECT_EQ("w", seen());

    const RefPtr kept(part);
    node->removeFromParent();
    node = nullptr;
    EXPECT_FALSE(kept->getParent());
}

/// Moves the focus between fields in nested rows and columns.
class FocusTest : public WidgetTest {
protected:
    using D = Widget::FocusDirection;

    Widget* field(Layout* parent, const char* name)
    {
        auto* field = Button::create("w", "", "", frame);
        field->setName(name);
        parent->addChild(field);
        return field;
    }
    Layout* group(Layout* parent, Layout::Type type, const Size& size)
    {
        auto* group = panel(size, parent);
        group->setLayoutType(type);
        group->setName("group");
        return group;
    }
    std::string move(D direction)
    {
        auto* from = Widget::getCurrentFocusedWidget(false);
        return from->findNextFocusedWidget(direction, from)->getName();
    }
};

TEST_F(FocusTest, MovesBetweenWidgets)
{
    auto* column = group(nullptr, Layout::Type::VERTICAL, {200, 200});
    auto* row = group(column, Layout::Type::HORIZONTAL, {200, 50});
    auto* a = field(row, "a");
    auto* off = field(row, "off");
    field(row, "b");
    field(column, "c");
    off->setFocusEnabled(false);
    stage.step();

    a->requestFocus();
    EXPECT_EQ(a, Widget::getCurrentFocusedWidget(true));
    EXPECT_EQ("b", move(D::RIGHT));
    EXPECT_EQ("b", move(D::RIGHT)) << "there is no loop";
    EXPECT_EQ("c", move(D::DOWN));
    EXPECT_EQ("c", move(D::DOWN));
    row->setLoopFocus(true);
    a->requestFocus();
    EXPECT_EQ("b", move(D::LEFT));
    EXPECT_EQ("a", move(D::RIGHT));
    EXPECT_TRUE(a->isFocused());

    a->nextFocusProvider = [&](D) { return off; };
    EXPECT_EQ("off", move(D::UP));
}

TEST_F(FocusTest, StaysIfNoWidgetCanTakeIt)
{
    auto* column = group(nullptr, Layout::Type::VERTICAL, {200, 200});
    auto* alone = field(column, "alone");
    alone->setFocusEnabled(false);
    column->addChild(Node::create());
    group(column, Layout::Type::HORIZONTAL, {10, 10});   // an empty layout
    column->setLoopFocus(true);
    for (Widget* from : {alone, static_cast<Widget*>(column)}) {
        from->requestFocus();
        for (const auto direction : {D::LEFT, D::RIGHT, D::UP, D::DOWN}) EXPECT_TRUE(move(direction) != "");
    }
}

}
