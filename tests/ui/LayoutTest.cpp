#include "engine/ui/layout/Layout.h"

#include "engine/scene/node/LayerColor.h"
#include "tests/ui/WidgetStage.h"

using namespace cc;
using namespace cc::ui;

namespace {

using Align = RelativeLayoutParameter::RelativeAlign;
using Gravity = LinearLayoutParameter::LinearGravity;

/// A layout of 100 x 80 points.
class LayoutTest : public WidgetStage {
protected:
    Widget* add(const Size& size, const Vec2& anchor = Vec2::ANCHOR_MIDDLE)
    {
        auto* widget = Layout::create();
        widget->setSize(size);
        widget->setAnchorPoint(anchor);
        layout->addChild(widget);
        return widget;
    }
    /// The lower left corner in the layout.
    static Vec2 cornerOf(const Widget* widget) { return {widget->getLeftInParent(), widget->getBottomInParent()}; }

    Layout* layout = [this] {
        auto* layout = put(Layout::create(), 0, 0);
        layout->setSize({100, 80});
        return layout;
    }();
};

TEST_F(LayoutTest, ArrangesARowOrAColumn)
{
    layout->addChild(Node::create());   // isn't a widget, so the layout ignores it
    struct Place {
        Gravity gravity;
        Margin margin;
        Vec2 inColumn, inRow;
    } const positions[]{
        {Gravity::NONE, {}, {0, 70}, {0, 70}},
        {Gravity::RIGHT, {1, 2, 3, 4}, {81, 58}, {21, 68}},
        {Gravity::CENTER_HORIZONTAL, {}, {40, 44}, {44, 70}},
        {Gravity::CENTER_VERTICAL, {}, {0, 34}, {64, 35}},
        {Gravity::BOTTOM, {}, {0, 24}, {84, 0}},
    };
    std::vector<Widget*> widgets;
    for (const auto& position : positions) {
        auto* widget = add({20, 10}, {0.2f, 0.7f});
        auto* parameter = LinearLayoutParameter::create();
        parameter->setGravity(position.gravity);
        parameter->setMargin(position.margin);
        widget->setLayoutParameter(parameter);
        widgets.push_back(widget);
    }
    for (const bool isRow : {false, true}) {
        layout->setLayoutType(isRow ? Layout::Type::HORIZONTAL : Layout::Type::VERTICAL);
        stage.step();
        for (std::size_t i = 0; i < widgets.size(); ++i)
            EXPECT_EQ(isRow ? positions[i].inRow : positions[i].inColumn, cornerOf(widgets[i])) << isRow << ' ' << i;
    }
    widgets[0]->setLocalZOrder(1);
    stage.step();
    EXPECT_EQ(positions[0].inRow, cornerOf(widgets[0])) << "raising a widget does not move it";
    layout->requestDoLayout();   // the next layout follows the new order
    stage.step();
    EXPECT_EQ(Vec2(0, 68), cornerOf(widgets[1]) - Vec2(1, 0));
    widgets[1]->removeFromParent();
    stage.step();
    EXPECT_EQ(Vec2(0, 70), cornerOf(widgets[2]));
    widgets[2]->setSize({30, 10});
    layout->setSize(layout->getSize());
    stage.step();
    EXPECT_EQ(30, cornerOf(widgets[3]).x);
}

TEST_F(LayoutTest, AlignsToParentAndSiblings)
{
    layout->setLayoutType(Layout::Type::RELATIVE);
    const auto addAt = [this](int align, const std::string& name, const std::string& sibling) {
        auto* widget = add({20, 10});
        auto* parameter = widget->findLayoutParameter<RelativeLayoutParameter>();
        parameter->setAlign(Align(align));
        parameter->setRelativeName(name);
        parameter->setRelativeToWidgetName(sibling);
        parameter->setMargin({1, 2, 3, 4});
        return widget;
    };
    const Vec2 positions[]{// by alignment; the sibling has its corner at 40, 35 and the same size
        {1, 68}, {1, 68}, {40, 68}, {77, 68}, {1, 35}, {40, 35}, {77, 35}, {1, 4}, {40, 4}, {77, 4},   //
        {41, 49}, {40, 49}, {37, 49}, {17, 33}, {17, 35}, {17, 39}, {61, 33}, {61, 35}, {61, 39},      //
        {41, 23}, {40, 23}, {37, 23}, {0, 0}};
    std::vector<Widget*> widgets;
    for (int align = 0; align < int(std::size(positions)); ++align) widgets.push_back(addAt(align, "", "sibling"));
    addAt(int(Align::CENTER_IN_PARENT), "sibling", "");   // added after the widgets that are aligned to it
    auto* lonely = addAt(int(Align::LOCATION_ABOVE_CENTER), "", "nobody");

    // `self`, `a` and `b` are aligned in cycles.
    auto* self = addAt(int(Align::LOCATION_ABOVE_CENTER), "self", "self");
    auto* a = addAt(int(Align::LOCATION_ABOVE_CENTER), "a", "b");
    auto* b = addAt(int(Align::LOCATION_ABOVE_CENTER), "b", "a");
    a->setLayoutParameter(b->getLayoutParameter(LayoutParameter::Type::RELATIVE));
    stage.step();
    for (std::size_t i = 0; i < widgets.size(); ++i)
        EXPECT_EQ(i + 1 < widgets.size() ? positions[i] : Vec2(-10, -5), cornerOf(widgets[i])) << i;
    EXPECT_EQ(Vec2(0, 4), lonely->getPosition());
    EXPECT_TRUE(self && a->getParent() == b->getParent());

    const RefPtr copy = layout->clone();
    put(copy.get(), 0, 0);
    stage.step();
    for (std::size_t i = 0; i < widgets.size(); ++i)
        EXPECT_EQ(cornerOf(widgets[i]), cornerOf(static_cast<Widget*>(copy->getChildren()[i]))) << i << " in a copy";
}

TEST_F(LayoutTest, ClipsItsChildren)
{
    auto* inner = Layout::create();
    inner->setSize({100, 40});
    inner->setPosition(Vec2(50, 20));
    layout->addChild(inner);
    inner->addChild(LayerColor::create(Color4B::RED, 500, 500));
    layout->addChild(LayerColor::create(Color4B::GREEN, 500, 10));
    const auto seen = [this] { return look({{75, 40}, {120, 40}, {75, 70}, {75, 5}, {120, 5}}); };
    EXPECT_EQ("rrrgg", seen());
    for (const auto type : {Layout::ClippingType::STENCIL, Layout::ClippingType::SCISSOR})
        for (const float angle : {0.0f, 0.01f}) {   // a rotated layout needs the stencil buffer
            layout->setClippingType(type);
            layout->setRotation(angle);
            layout->setClippingEnabled(true);
            EXPECT_EQ("r.rg.", seen());
            inner->setClippingEnabled(true);
            EXPECT_EQ("r..g.", seen());
            layout->setClippingEnabled(false);
            EXPECT_EQ("rr.gg", seen());
            inner->setClippingEnabled(false);
        }
    layout->setClippingEnabled(true);
    layout->setPosition(Vec2(60, 0));   // the clipping area moves too
    EXPECT_EQ(".r.gg", seen());
}

TEST_F(LayoutTest, HasABackground)
{
    const Vec2 middle(50, 40), rim(10, 40);
    layout->setBackGroundColorType(Layout::BackGroundColorType::SOLID);
    layout->setBackGroundColor(Color3B::RED);
    EXPECT_EQ("rr", look({rim, middle}));
    layout->setBackGroundImage("g", frame);
    EXPECT_EQ("rg", look({rim, middle}));
    EXPECT_EQ(Size(40, 20), layout->getBackGroundImageTextureSize());
    layout->setBackGroundImageScale9Enabled(true);
    EXPECT_EQ("gg", look({rim, middle}));
    layout->setSize({60, 80});
    EXPECT_EQ("gg.", look({rim, middle, {70, 40}}));
    const RefPtr copy = layout->clone();
    layout->removeFromParent();
    put(copy.get(), 0, 0);
    EXPECT_EQ("gg.", look({rim, middle, {70, 40}}));
    auto* panel = static_cast<Layout*>(copy.get());
    panel->setBackGroundImageOpacity(0);
    EXPECT_EQ("rr.", look({rim, middle, {70, 40}}));
    panel->setBackGroundImageOpacity(255);
    panel->removeBackGroundImage();
    EXPECT_EQ("rr.", look({rim, middle, {70, 40}}));
    panel->setBackGroundColorType(Layout::BackGroundColorType::GRADIENT);
    panel->setBackGroundColor(Color3B::RED, Color3B::GREEN);
    panel->setBackGroundColorVector({1, 0});
    stage.step();
    const Color4B left = stage.pixel(3, 40), right = stage.pixel(57, 40);
    EXPECT_GT(left.r - left.g, 200);
    EXPECT_GT(right.g - right.r, 200);
    panel->setBackGroundColorType(Layout::BackGroundColorType::NONE);
    EXPECT_EQ("..", look({rim, middle}));
}

}
