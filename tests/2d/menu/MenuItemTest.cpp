#include "engine/2d/menu/MenuItemFont.h"
#include "engine/2d/menu/MenuItemImage.h"
#include "engine/2d/menu/MenuItemToggle.h"
#include "engine/scene/node/LayerColor.h"
#include "engine/text/Label.h"
#include "tests/base/FakeScriptEngine.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace cc;

namespace {

Node* picture(float width = 10)
{
    auto* node = Node::create();
    node->setContentSize({width, 20});
    return node;
}

MenuItem* item()
{
    auto* item = autoreleased<MenuItem>();
    item->initWithCallback(nullptr);
    return item;
}

class MenuItemTest : public testing::Test {
protected:
    test::Stage stage;
};

TEST_F(MenuItemTest, CallsItsCallbackAndTheScript)
{
    FakeScriptEngine scripts;
    std::string heard;
    scripts.onEvent = [&](const ScriptEvent& event) {
        if (auto* click = std::get_if<MenuScriptData>(&event))
            heard += "script" + std::to_string(click->item->getTag());
        return 0;
    };
    auto* item = ::item();
    item->setTag(7);
    item->setCallback([&](Ref* sender) {
        heard += sender == item ? "callback " : "?";
        item->setCallback(nullptr);
    });
    item->activate();
    EXPECT_EQ("callback script7", std::exchange(heard, ""));
    item->setEnabled(false);
    item->activate();
    EXPECT_EQ("", heard);

    item->setContentSize({20, 10});
    item->setPosition(50, 50);
    EXPECT_EQ(Rect(40, 45, 20, 10), item->rect());
}

TEST_F(MenuItemTest, ShowsAnImageForEachState)
{
    Node *normal = picture(), *pressed = picture(30), *disabled = picture(30);
    auto* item = MenuItemSprite::create(normal, pressed, disabled);
    const auto shown = [&] {
        std::string names;
        if (normal->isVisible()) names += "normal ";
        if (pressed->isVisible()) names += "pressed ";
        if (disabled->isVisible()) names += "disabled ";
        return names;
    };
    EXPECT_EQ(Size(10, 20), item->getContentSize());   // of the normal image
    EXPECT_EQ("normal ", shown());
    item->selected();
    EXPECT_EQ("pressed ", shown());
    item->setEnabled(false);   // while it is pressed
    EXPECT_EQ("disabled ", shown());
    item->unselected();
    EXPECT_EQ("disabled ", shown());
    item->selected();   // for example, a script marks the open tab
    EXPECT_EQ("pressed ", shown());
    item->setEnabled(true);
    EXPECT_EQ("normal ", shown());
    item->selected();
    item->unselected();
    EXPECT_EQ("normal ", shown());
}

TEST_F(MenuItemTest, AcceptsAnyNodeForAnyState)
{
    const RefPtr normal = picture(), both = picture(30);
    auto* item = MenuItemSprite::create(normal, both, both);
    EXPECT_EQ(2, item->getChildrenCount());
    item->selected();
    EXPECT_TRUE(both->isVisible());
    item->setSelectedImage(nullptr);
    EXPECT_EQ(item, both->getParent());
    item->setSelectedImage(normal);   // ignored, because the normal image is shown anyway
    EXPECT_FALSE(item->getSelectedImage());
    item->setNormalImage(normal);
    item->setNormalImage(item);
    EXPECT_EQ(normal, item->getNormalImage());
    item->setNormalImage(both);
    EXPECT_EQ(1, item->getChildrenCount());
    EXPECT_EQ(Size(30, 20), item->getContentSize());

    auto* image = MenuItemImage::create("no-such-picture.png", "");
    EXPECT_EQ(Size::ZERO, image->getContentSize());
    EXPECT_FALSE(image->getNormalImage());
}

TEST_F(MenuItemTest, GrowsWhileItIsPressed)
{
    auto* item = MenuItemLabel::create(picture());
    stage.scene()->addChild(item);
    stage.step();
    item->selected();
    stage.steps(2, 0.05f);   // the first step starts the animation
    EXPECT_GT(item->getScale(), 1);
    EXPECT_LT(item->getScale(), 1.2f);
    stage.steps(2, 0.1f);
    EXPECT_FLOAT_EQ(1.2f, item->getScale());
    item->unselected();
    stage.steps(2, 0.02f);
    item->selected();   // again, before the animation has ended
    stage.steps(3, 0.1f);
    EXPECT_FLOAT_EQ(1.2f, item->getScale());
    float scale = 0;
    item->setCallback([&](Ref*) { scale = item->getScale(); });
    item->unselected();
    item->activate();
    EXPECT_EQ(1, scale);
    stage.steps(3, 0.1f);
    EXPECT_EQ(1, item->getScale());

    const RefPtr keep(item);
    item->selected();
    stage.steps(3, 0.1f);
    item->unselected();
    item->removeFromParent();   // and is used again later
    EXPECT_EQ(1, item->getScale());
}

TEST_F(MenuItemTest, TurnsGreyWhenDisabled)
{
    auto* item = MenuItemLabel::create(picture());
    item->setColor(Color3B::RED);
    item->setEnabled(false);
    EXPECT_EQ(Color3B(126, 126, 126), item->getLabel()->getDisplayedColor());
    item->selected();
    EXPECT_FALSE(item->isSelected());
    item->setEnabled(true);
    EXPECT_EQ(Color3B::RED, item->getColor());

    item->setString("a picture has no text");
    item->setLabel(item->getLabel());
    item->setLabel(item);
    EXPECT_EQ(1, item->getChildrenCount());
    item->setLabel(picture(50));
    EXPECT_EQ(Size(50, 20), item->getContentSize());
    EXPECT_EQ(1, item->getChildrenCount());
}

TEST_F(MenuItemTest, ShowsATextInASystemFont)
{
    const int size = MenuItemFont::getFontSize();
    auto* before = MenuItemFont::create("text");
    MenuItemFont::setFontSize(64);
    auto* after = MenuItemFont::create("text");
    MenuItemFont::setFontSize(size);
    EXPECT_EQ(size, before->getFontSizeObj());
    EXPECT_GT(before->getContentSize().height, 0);
    EXPECT_GT(after->getContentSize().height, before->getContentSize().height);
    before->setFontSizeObj(64);
    EXPECT_EQ(after->getContentSize(), before->getContentSize());
    before->setString("a longer text");
    EXPECT_GT(before->getContentSize().width, after->getContentSize().width);
    EXPECT_EQ(before->getLabel()->getContentSize(), before->getContentSize());
}

TEST_F(MenuItemTest, IsTappedWhereItsLabelIsSeen)
{
    const std::string font = std::filesystem::absolute("games/text/res/fonts/MicroHei.ttf");
    auto* label = Label::createWithTTF({.fontFilePath = font, .fontSize = 25, .distanceFieldEnabled = true}, "text");
    const Size size = label->getBoundingBox().size;
    EXPECT_GT(size.width, 0);
    EXPECT_EQ(size, MenuItemLabel::create(label)->getContentSize());
}

TEST_F(MenuItemTest, ShowsTheNextItemWithEachTap)
{
    auto* empty = MenuItemToggle::create();
    empty->activate();
    empty->selected();
    EXPECT_FALSE(empty->getSelectedItem());

    MenuItem *a = item(), *b = item(), *c = item();
    c->setContentSize({30, 10});
    auto* toggle = MenuItemToggle::create(a);
    toggle->addSubItem(b);
    toggle->addSubItem(c);
    unsigned index = 99;
    toggle->setCallback([&](Ref*) { index = toggle->getSelectedIndex(); });
    const auto shown = [&] { return toggle->getChildren().size() == 1 ? toggle->getChildren()[0] : nullptr; };
    EXPECT_EQ(a, shown());
    toggle->setSelectedIndex(2);
    EXPECT_EQ(c, shown());
    EXPECT_EQ(Size(30, 10), toggle->getContentSize());
    EXPECT_EQ(Vec2(15, 5), c->getPosition());
    toggle->setSelectedIndex(3);
    EXPECT_EQ(c, toggle->getSelectedItem());
    toggle->selected();
    EXPECT_TRUE(c->isSelected());
    toggle->activate();
    EXPECT_EQ(0u, index);
    EXPECT_EQ(a, shown());

    toggle->setEnabled(false);
    EXPECT_FALSE(b->isEnabled());
    toggle->activate();
    EXPECT_EQ(a, shown());

    toggle->setSubItems({b, c});   // the shown item stays until another one is selected
    EXPECT_EQ(a, shown());
    toggle->setSelectedIndex(0);
    EXPECT_EQ(b, shown());
    toggle->setSubItems({toggle});
    toggle->setSelectedIndex(0);
    toggle->selected();
    toggle->setSubItems({});
}

}
