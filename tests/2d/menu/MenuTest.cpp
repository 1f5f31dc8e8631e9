#include "engine/2d/menu/Menu.h"

#include "engine/base/Value.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/node/LayerColor.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

struct Item : MenuItem {
    std::string name;
    std::string* heard;

    void selected() override { MenuItem::selected(), *heard += "+" + name + " "; }
    void unselected() override { MenuItem::unselected(), *heard += "-" + name + " "; }
};

class MenuTest : public testing::Test {
protected:
    MenuTest() { stage.director()->setProjection(Director::Projection::_2D); }

    Item* item(const char* name, Size size = {40, 40}, Vec2 position = {})
    {
        auto* item = autoreleased<Item>();
        item->name = name;
        item->heard = &heard;
        item->initWithCallback([this](Ref* item) { heard += "!" + static_cast<Item*>(item)->name + " "; });
        item->setContentSize(size);
        item->setPosition(position);
        return item;
    }
    Menu* addMenu(const Vector<MenuItem*>& items)
    {
        auto* menu = Menu::createWithArray(items);
        stage.scene()->addChild(menu);
        stage.step();
        return menu;
    }
    /// Drags a finger through these points, relative to the centre of the menu. Returns the events of the items.
    std::string drag(std::initializer_list<Vec2> points)
    {
        stage.touchBegan(240 + points.begin()->x, 160 + points.begin()->y);
        for (Vec2 point : points) stage.touchMoved(240 + point.x, 160 + point.y);
        stage.touchEnded(240 + std::rbegin(points)->x, 160 + std::rbegin(points)->y);
        return std::exchange(heard, "");
    }
    std::string tap(float x, float y) { return drag({{x, y}}); }

    std::string heard;
    test::Stage stage{480, 320};
};

TEST_F(MenuTest, ActivatesTheItemUnderTheEndOfATouch)
{
    auto *a = item("a"), *b = item("b", {40, 40}, {100, 0});
    auto* menu = addMenu({a, b});
    EXPECT_EQ("+a -a !a ", tap(0, 0));
    EXPECT_EQ("+a -a +b -b !b ", drag({{0, 0}, {50, 0}, {100, 0}}));
    EXPECT_EQ("+a -a ", drag({{0, 0}, {50, 0}}));
    EXPECT_EQ("", drag({{50, 0}, {0, 0}}));   // did not begin on an item

    a->setEnabled(false);
    EXPECT_EQ("", tap(0, 0));
    a->setEnabled(true);
    b->setPosition(10, 0);   // partly above a
    EXPECT_EQ("+b -b !b ", tap(0, 0));
    b->setVisible(false);
    EXPECT_EQ("+a -a !a ", tap(0, 0));
    a->setScale(0);
    EXPECT_EQ("", tap(0, 0));
    EXPECT_EQ("", tap(-240, -160));
    a->setScale(1);

    for (auto* node : {static_cast<Node*>(menu), static_cast<Node*>(stage.scene())}) {
        node->setVisible(false);
        EXPECT_EQ("", tap(0, 0));
        node->setVisible(true);
    }
    menu->setEnabled(false);
    EXPECT_EQ("", tap(0, 0));
}

TEST_F(MenuTest, SwallowsTouches)
{
    int touches = 0;
    auto* below = EventListenerTouchOneByOne::create();
    below->onTouchBegan = [&](Touch*, Event*) { return ++touches; };
    stage.scene()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(below, stage.scene());
    addMenu({item("a")});
    tap(0, 0);
    EXPECT_EQ(0, touches);
    tap(100, 0);
    EXPECT_EQ(1, touches);

    stage.touchBegan(240, 160);
    stage.touchBegan(240, 160, 1);   // a menu follows one finger
    EXPECT_EQ(2, touches);
    stage.touchCancelled(240, 160);
    EXPECT_EQ("+a -a ", std::exchange(heard, ""));
    stage.touchEnded(240, 160, 1);
    EXPECT_EQ("+a -a !a ", tap(0, 0));
}

TEST_F(MenuTest, SurvivesTheRemovalOfItemsDuringATouch)
{
    const RefPtr a = item("a");
    RefPtr menu = addMenu({a});
    a->setCallback([&](Ref*) {
        menu->removeFromParent();
        heard += "gone ";
    });
    stage.touchBegan(240, 160);
    menu->removeAllChildren();
    stage.step();
    stage.touchEnded(240, 160);
    EXPECT_EQ("+a -a ", std::exchange(heard, ""));

    menu->addChild(a);
    EXPECT_EQ("+a -a gone ", tap(0, 0));

    menu = addMenu({});
    menu->addChild(a);
    stage.touchBegan(240, 160);
    menu->removeFromParentAndCleanup(false);
    EXPECT_EQ("+a -a ", std::exchange(heard, ""));
    stage.touchEnded(240, 160);
    EXPECT_EQ("", heard);
    stage.scene()->addChild(menu);
    EXPECT_EQ("+a -a gone ", tap(0, 0));
}

TEST_F(MenuTest, WorksAfterATouchThatEndedDuringAPause)
{
    auto* menu = addMenu({item("a")});
    stage.touchBegan(240, 160);
    menu->pause();
    stage.touchEnded(240, 160);
    menu->resume();
    stage.step();
    EXPECT_EQ("+a -a ", std::exchange(heard, ""));
    EXPECT_EQ("+a -a !a ", tap(0, 0));
}

TEST_F(MenuTest, AlignsItsItems)
{
    using Layout = std::function<void(Menu&)>;
    const auto columns = [](ValueVector rows) { return [=](Menu& menu) { menu.alignItemsInColumnsWithArray(rows); }; };
    const auto rows = [](ValueVector columns) { return [=](Menu& menu) { menu.alignItemsInRowsWithArray(columns); }; };
    const auto value = [](int number) { return Value(number); };
    struct {
        const char* what;
        std::vector<Size> sizes;
        Layout layOut;
        std::vector<Vec2> positions;
    } const cases[]{
        {"a column", {{40, 40}, {9, 40}, {40, 40}}, [](Menu& menu) { menu.alignItemsVertically(); },
            {{0, 45}, {0, 0}, {0, -45}}},
        {"a row", {{20, 40}, {40, 40}}, [](Menu& menu) { menu.alignItemsHorizontallyWithPadding(10); },
            {{-25, 0}, {15, 0}}},
        {"rows from the top", {{30, 30}, {30, 30}, {30, 30}}, columns({value(2), value(1)}),
            {{-80, 17}, {80, 17}, {0, -18}}},
        {"what is left over", {{30, 30}, {30, 30}, {30, 30}}, columns({value(0), value(2), value(-7)}),
            {{-80, 17}, {80, 17}, {0, -18}}},
        {"columns from the left", {{30, 30}, {40, 30}, {20, 30}}, rows({value(2), value(9)}),
            {{-15, -95}, {-15, -135}, {20, -130}}},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.what);
        Vector<MenuItem*> items;
        for (Size size : test.sizes) items.pushBack(item("", size));
        test.layOut(*Menu::createWithArray(items));
        for (int i = 0; i < items.size(); ++i) EXPECT_EQ(test.positions[i], items[i]->getPosition()) << i;
    }
}

}
