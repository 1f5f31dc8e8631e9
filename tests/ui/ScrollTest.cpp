#include "engine/2d/drawing/RenderTexture.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/Slider.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"
#include "tests/ui/WidgetStage.h"

#include <cmath>

using namespace cc;
using namespace cc::ui;

namespace {

Layout* box(float width, float height, const Color3B& color = Color3B::WHITE)
{
    auto* box = Layout::create();
    box->setSize({width, height});
    box->setBackGroundColorType(Layout::BackGroundColorType::SOLID);
    box->setBackGroundColor(color);
    return box;
}

Vec2 positionOf(const ScrollView& view) { return view.getInnerContainer()->getPosition(); }

/// A view of 100 x 100 points with a content of 500 x 400 points.
class ScrollViewTest : public WidgetStage {
protected:
    using D = ScrollView::Direction;

    ScrollView* open(D direction, bool bounces = false)
    {
        stage.scene()->removeAllChildren();
        view = put(ScrollView::create(), 0, 0);
        view->setSize({100, 100});
        view->setDirection(direction);
        view->setBounceEnabled(bounces);
        view->setInnerContainerSize({500, 400});
        view->addEventListener([this](Ref*, ScrollView::EventType type) {
            if (type != ScrollView::EventType::SCROLLING) events += "tblrsTBLR"[int(type)];
        });
        events.clear();
        stage.step();
        return view;
    }
    std::string takeEvents() { return std::exchange(events, {}); }

    ScrollView* view = nullptr;
    std::string events;   // first letters of top, bottom, left and right; capitals for the end of a bounce
};

TEST_F(ScrollViewTest, ScrollsAndJumpsToPositions)
{
    struct {
        const char* what;
        D direction;
        std::function<void(ScrollView&, float seconds)> scroll;
        Vec2 position;
    } const cases[]{
        {"bottom", D::VERTICAL, [](auto& v, float s) { v.scrollToBottom(s, true); }, {0, 0}},
        {"half", D::VERTICAL, [](auto& v, float s) { v.scrollToPercentVertical(50, s, false); }, {0, -150}},
        {"right", D::HORIZONTAL, [](auto& v, float s) { v.scrollToRight(s, false); }, {-400, 0}},
        {"half in both", D::BOTH, [](auto& v, float s) { v.scrollToPercentHorizontal(50, s, false); }, {-200, -300}},
        {"lower right", D::BOTH, [](auto& v, float s) { v.scrollToBottomRight(s, true); }, {-400, 0}},
        {"where it is", D::BOTH, [](auto& v, float s) { v.scrollToTopLeft(s, false); }, {0, -300}},
        {"a corner in one direction", D::VERTICAL, [](auto& v, float s) { v.scrollToBottomLeft(s, false); }, {0, -300}},
    };
    for (const auto& [what, direction, scroll, position] : cases) {
        for (const float seconds : {0.0f, -1.0f, 0.15f, 1.0f}) {
            open(direction);
            scroll(*view, seconds);
            EXPECT_EQ(seconds <= 0 || position == Vec2(0, -300), position == positionOf(*view)) << what;
            stage.steps(int(seconds * 60) + 2);
            EXPECT_EQ(position, positionOf(*view)) << what << " in " << seconds;
            view->addEventListener([](Ref*, auto) { ADD_FAILURE() << "it has come to rest"; });
            stage.steps(3);
        }
    }
    open(D::VERTICAL);
    view->scrollToBottom(1, true);
    stage.steps(30);
    EXPECT_NEAR(-75, positionOf(*view).y, 5) << "it has slowed down";
    view->scrollToTop(0.1f, true);
    stage.steps(8);
    EXPECT_EQ(Vec2(0, -300), positionOf(*view)) << "the last command counts";
}

TEST_F(ScrollViewTest, ScrollsWithATouch)
{
    open(D::VERTICAL);
    stage.touchBegan(50, 20);
    stage.touchMoved(70, 60);
    EXPECT_EQ(Vec2(0, -260), positionOf(*view));
    stage.touchMoved(70, 20);
    stage.touchEnded(70, 20);
    stage.steps(60);
    EXPECT_EQ(Vec2(0, -300), positionOf(*view));

    // The inertia starts with the latest speed of the touch, at most 1000 points/s, and slows down by 1000 points/s².
    takeEvents();
    drag({50, 10}, {50, 90}, 4);
    const float end = positionOf(*view).y;
    EXPECT_EQ(-220, end);
    stage.steps(70);
    EXPECT_EQ(0, positionOf(*view).y);
    EXPECT_EQ("b", takeEvents());

    view->setInertiaScrollEnabled(false);
    drag({50, 90}, {50, 40});
    stage.steps(10);
    EXPECT_FLOAT_EQ(-50, positionOf(*view).y);

    open(D::BOTH);
    drag({90, 91}, {10, 90}, 4);   // the vertical movement stops at the upper end, the horizontal one continues
    stage.steps(70);
    EXPECT_EQ(Vec2(-400, -300), positionOf(*view));

    open(D::VERTICAL)->setInnerContainerSize({500, 2000});
    drag({50, 10}, {50, 90}, 4);
    stage.steps(70);
    EXPECT_NEAR(-1900 + 80 + 500, positionOf(*view).y, 1) << "the touch was faster than the highest speed";
}

TEST_F(ScrollViewTest, BouncesAtItsEnds)
{
    open(D::VERTICAL, true);
    stage.touchBegan(50, 90);
    stage.touchMoved(50, 70);
    EXPECT_EQ(-320, positionOf(*view).y);
    stage.touchMoved(50, -100);
    EXPECT_NEAR(-333.33f, positionOf(*view).y, 0.01f) << "a third of the view";
    takeEvents();
    stage.touchEnded(50, -100);
    EXPECT_EQ("t", takeEvents());
    stage.steps(13);
    EXPECT_EQ(-300, positionOf(*view).y);
    EXPECT_EQ("T", takeEvents());

    stage.touchBegan(50, 90);   // the same if the touch is cancelled
    stage.touchMoved(50, 70);
    stage.touchCancelled(50, 70);
    stage.steps(13);
    EXPECT_EQ(-300, positionOf(*view).y);

    open(D::HORIZONTAL, true);
    view->setRightBoundary(120);
    view->jumpToPercentHorizontal(95);
    drag({90, 50}, {70, 50});
    stage.steps(30);
    EXPECT_EQ(-380, positionOf(*view).x) << "to the boundary";
    view->setInnerContainerSize({500, 400});
    EXPECT_EQ(-380, positionOf(*view).x);
}

TEST_F(ScrollViewTest, ScrollsWithATouchOnAButton)
{
    for (const bool isChecked : {false, true}) {
        open(D::VERTICAL);
        int taps = 0;
        Widget* button = isChecked ? static_cast<Widget*>(CheckBox::create("r", "r", "r", "r", "r", frame))
                                   : Button::create("r", "", "", frame);
        button->setPosition(Vec2(50, 350));
        button->addTouchEventListener(
            [&](Ref*, Widget::TouchEventType type) { taps += type == Widget::TouchEventType::ENDED; });
        view->addChild(button);
        drag({50, 50}, {50, 54});
        EXPECT_EQ(1, taps);
        EXPECT_EQ(-300, positionOf(*view).y);
        stage.touchBegan(50, 50);
        stage.touchMoved(50, 58);
        EXPECT_FALSE(button->isHighlighted());
        stage.touchMoved(50, 60);
        EXPECT_GT(positionOf(*view).y, -300);
        stage.touchMoved(50, 50);   // a touch that comes back to its start is still no tap
        stage.touchEnded(50, 50);
        EXPECT_EQ(1, taps);
    }
}

TEST_F(ScrollViewTest, KeepsAPressIfItCanNotScroll)
{
    const struct {
        const char* what;
        std::function<void()> prepare;
        Vec2 offset;
    } cases[]{{"sideways", [] {}, {15, 0}}, {"nothing to scroll", [this] { view->setInnerContainerSize({}); }, {0, 15}},
        {"switched off", [this] { view->setTouchEnabled(false); }, {30, 50}}};
    for (const auto& [what, prepare, offset] : cases) {
        open(D::VERTICAL);
        prepare();
        int taps = 0;
        auto* button = Button::create("r", "", "", frame);
        button->setScale(5);
        button->addTouchEventListener([&](Ref*, auto type) { taps += type == Widget::TouchEventType::ENDED; });
        view->addChild(button);
        button->setPosition(button->getParent()->convertToNodeSpace({50, 50}));
        const Vec2 position = positionOf(*view);
        drag({50, 30}, Vec2(50, 30) + offset);
        EXPECT_EQ(1, taps) << what;
        EXPECT_EQ(position, positionOf(*view)) << what;
    }
}

TEST_F(ScrollViewTest, FollowsTheLatestTouchThatMoves)
{
    for (const bool onButton : {false, true}) {   // where the second touch starts
        open(D::VERTICAL);
        auto* button = Button::create("r", "", "", frame);
        button->setPosition(Vec2(50, onButton ? 310 : 390));
        view->addChild(button);
        stage.touchBegan(10, 20, 0);
        stage.touchMoved(10, 40, 0);
        stage.touchBegan(50, 30, 1);
        stage.touchMoved(10, 50, 0);
        EXPECT_EQ(-270, positionOf(*view).y) << "the other touch doesn't move";
        stage.touchEnded(50, 30, 1);
        stage.touchMoved(10, 60, 0);
        EXPECT_EQ(-260, positionOf(*view).y);

        stage.touchBegan(50, 70, 1);
        stage.touchMoved(50, 80, 1);
        stage.touchMoved(10, 90, 0);
        EXPECT_EQ(-250, positionOf(*view).y);
        stage.touchEnded(50, 80, 1);
        EXPECT_EQ(-250, positionOf(*view).y);
        stage.touchMoved(10, 95, 0);
        EXPECT_EQ(-245, positionOf(*view).y) << "continues from the current position";
        stage.touchEnded(10, 95, 0);
    }
}

TEST_F(ScrollViewTest, IgnoresNaN)
{
    open(D::VERTICAL);
    view->jumpToPercentVertical(NAN);
    view->scrollToPercentVertical(NAN, 1, true);
    view->setInnerContainerSize({NAN, NAN});
    stage.step();
    EXPECT_EQ(Vec2::ZERO, positionOf(*view));
    EXPECT_EQ(Size(100, 100), view->getInnerContainerSize());
    view->getInnerContainer()->setPosition(Vec2(NAN, NAN));
    view->setInnerContainerSize({100, 400});   // makes the position valid again
    EXPECT_EQ(Vec2(0, -300), positionOf(*view));
}

TEST_F(ScrollViewTest, IgnoresATapThatStopsItsInertia)
{
    open(D::VERTICAL);
    int taps = 0;
    auto* button = Button::create("r", "", "", frame);
    button->addTouchEventListener([&](Ref*, auto type) { taps += type == Widget::TouchEventType::ENDED; });
    button->setScale(3, 30);
    button->setPosition(Vec2(50, 200));
    view->addChild(button);
    stage.step();
    drag({50, 20}, {50, 70});
    stage.steps(5);
    stage.tap(50, 50);
    const Vec2 position = positionOf(*view);
    stage.steps(5);
    EXPECT_EQ(position, positionOf(*view));
    EXPECT_EQ(0, taps);
    stage.tap(50, 50);
    EXPECT_EQ(1, taps);
    view->scrollToBottom(10, false);
    stage.steps(5);
    stage.tap(50, 50);
    EXPECT_EQ(2, taps) << "what a script scrolls can be tapped";
}

TEST_F(ScrollViewTest, BouncesBackWhenTouchesAreDisabled)
{
    open(D::VERTICAL, true);
    stage.touchBegan(50, 90);
    stage.touchMoved(50, 70);
    view->setTouchEnabled(false);
    stage.steps(13);
    EXPECT_EQ(-300, positionOf(*view).y);
}

TEST_F(ScrollViewTest, BouncesBackAfterInterruptions)
{
    RefPtr<Widget> button;
    const auto putBack = [&] {
        const RefPtr keep(view);
        view->removeFromParent();
        stage.scene()->addChild(view);
    };
    const struct {
        const char* what;
        std::function<void()> pull;   // after a touch has begun at (50, 50)
        bool isOnButton = false;
    } cases[]{
        {"scrolled along the other axis",
            [&] {
                stage.touchMoved(80, 50);
                stage.touchEnded(80, 50);
                view->scrollToTop(0.1f, false);
            }},
        {"put elsewhere along the other axis",
            [&] {
                stage.touchMoved(80, 50);
                stage.touchEnded(80, 50);
                view->jumpToPercentVertical(50);
            }},
        {"put back twice under a finger",
            [&] {
                putBack();
                stage.touchMoved(80, 50);
                putBack();
            }},
        {"put back under a finger that is lost",
            [&] {
                putBack();
                stage.touchMoved(80, 50);
                stage.touchCancelled(80, 50);
            }},
        {"its handler removes what the finger is on",
            [&] {
                view->addEventListener([&](Ref*, auto) { button->removeFromParent(); });
                stage.touchMoved(80, 50);
            },
            true},
    };
    for (const auto& [what, pull, isOnButton] : cases) {
        open(D::BOTH, true)->jumpToPercentVertical(20);
        button = Button::create("r", "", "", frame);
        button->setPosition(Vec2(50, 290));
        if (isOnButton) view->addChild(button);
        stage.touchBegan(50, 50);
        pull();
        EXPECT_LT(0, positionOf(*view).x) << what;
        stage.steps(30);
        EXPECT_EQ(0, positionOf(*view).x) << what;
        stage.touchEnded(80, 50);
    }
}

TEST_F(ScrollViewTest, StaysPastAnEndIfAScriptMovesItThere)
{
    open(D::VERTICAL, true)->addEventListener([this](Ref*, auto type) {
        if (type == ScrollView::EventType::BOUNCE_TOP) view->getInnerContainer()->setPosition(Vec2(0, -320));
    });
    drag({50, 90}, {50, 70});   // as in a list that shows "loading" past its end
    stage.steps(30);
    EXPECT_EQ(-320, positionOf(*view).y);
}

TEST_F(ScrollViewTest, LetsAWidgetBeDraggedOutOfIt)
{
    open(D::VERTICAL);
    auto* card = box(40, 40);
    card->setPosition(Vec2(30, 330));
    view->addChild(card);
    std::string received;
    card->addTouchEventListener([&](Ref*, Widget::TouchEventType type) {
        received += "bmec"[int(type)];
        if (type == Widget::TouchEventType::BEGAN) put(card, 30, 30);
    });
    drag({50, 50}, {50, 65}, 2);
    stage.steps(10);
    EXPECT_EQ("bmme", received);
    EXPECT_EQ(-300, positionOf(*view).y);
}

TEST_F(ScrollViewTest, KeepsItsPositionWhenItsContentIsResized)
{
    struct {
        D direction;
        Vec2 from;
        Size size;
        Vec2 to;
        const char* events;
    } const cases[]{
        {D::VERTICAL, {0, -300}, {500, 400}, {0, -300}, "st"},
        {D::VERTICAL, {0, -100}, {500, 600}, {0, -300}, "s"},
        {D::VERTICAL, {0, -100}, {500, 200}, {0, 0}, "sb"},
        {D::VERTICAL, {0, -300}, {0, 0}, {0, 0}, "sbt"},
        {D::HORIZONTAL, {-350, -300}, {600, 400}, {-350, -300}, ""},
        {D::HORIZONTAL, {-350, -300}, {400, 400}, {-250, -300}, "s"},
        {D::NONE, {0, -300}, {500, 200}, {0, -100}, ""},
    };
    for (const auto& [direction, from, size, to, expected] : cases) {
        open(direction)->getInnerContainer()->setPosition(from);
        view->addEventListener([this](Ref*, ScrollView::EventType type) { events += "tblrsTBLR"[int(type)]; });
        view->setInnerContainerSize(size);
        EXPECT_EQ(to, positionOf(*view)) << size.width << " x " << size.height;
        EXPECT_EQ(expected, takeEvents()) << size.width << " x " << size.height;
    }

    open(D::VERTICAL)->addEventListener([this](Ref*, auto) { view->setInnerContainerSize({0, 0}); });
    view->setInnerContainerSize({0, 0});   // doesn't recurse for ever
    stage.steps(100);
}

/// Some lists load more rows when the player comes near their end.
TEST_F(ScrollViewTest, ContinuesItsInertiaWhenItsContentGrows)
{
    const auto scrolled = [this] { return view->getInnerContainer()->getTopInParent() - 100; };
    const auto fling = [&](const std::function<void()>& meanwhile) {
        open(D::VERTICAL);
        drag({50, 20}, {50, 70});
        stage.steps(5);
        meanwhile();
        stage.steps(60);
        return scrolled();
    };
    const auto grow = [this] { view->setInnerContainerSize({500, 900}); };
    const float undisturbed = fling([] {});
    EXPECT_NEAR(undisturbed, fling(grow), 0.01f);
    EXPECT_NEAR(undisturbed, fling([&] {
        view->addEventListener([&](Ref*, auto) {
            if (view->getInnerContainerSize().height < 900) grow();
        });
    }),
        0.01f);

    open(D::VERTICAL, true)->jumpToBottom();
    drag({50, 20}, {50, 40});
    stage.step();
    grow();
    stage.steps(20);
    EXPECT_NEAR(318, scrolled(), 1) << "the content doesn't end here any more, so it doesn't bounce back";
}

TEST_F(ScrollViewTest, DoesNotScrollWithASliderInIt)
{
    open(D::HORIZONTAL);
    auto* slider = Slider::create();
    slider->loadBarTexture("g", frame);
    slider->loadSlidBallTextureNormal("r", frame);
    slider->setPosition(Vec2(50, 50));
    view->addChild(slider);
    stage.step();
    drag({35, 50}, {95, 50});
    stage.steps(60);
    EXPECT_EQ(100, slider->getPercent());
    EXPECT_EQ(0, positionOf(*view).x);
}

TEST_F(ScrollViewTest, KeepsItsPositionOutsideOfTheScene)
{
    open(D::VERTICAL);
    view->jumpToPercentVertical(50);
    const RefPtr keep(view);
    view->removeFromParentAndCleanup(false);
    stage.step();
    stage.scene()->addChild(view);
    stage.step();
    EXPECT_EQ(-150, positionOf(*view).y);
    view->setSize({100, 120});   // a new size scrolls to the top
    EXPECT_EQ(-280, positionOf(*view).y);
}

TEST_F(ScrollViewTest, UsesItsContentSizeIfItHasNoSize)
{
    for (const Size& size : {Size::ZERO, Size(50, 60)}) {
        view = ScrollView::create();
        if (size != Size::ZERO) view->setSize(size);
        view->setContentSize({100, 120});
        stage.scene()->addChild(view);
        view->setClippingEnabled(false);
        view->updateSizeAndPosition();   // as when the scene returns after a pause screen
        EXPECT_EQ(size == Size::ZERO ? Size(100, 120) : size, view->getSize());
        view->setSize({100, 80});
        EXPECT_EQ(Size(100, 80), view->getInnerContainerSize()) << "the content doesn't stay as large as it was";
    }
}

TEST_F(ScrollViewTest, KeepsItsInnerContainer)
{
    Layout* inner = open(D::VERTICAL)->getInnerContainer();
    inner->removeFromParent();
    stage.scene()->addChild(inner);
    EXPECT_EQ(view, inner->getParent());
    EXPECT_EQ(1, stage.scene()->getChildrenCount());
}

TEST_F(ScrollViewTest, FadesItsContentLikeOtherParents)
{
    open(D::VERTICAL)->setOpacity(50);
    auto* child = box(10, 10);
    view->addChild(child);
    EXPECT_EQ(255, child->getDisplayedOpacity());
    view->setCascadeOpacityEnabled(true);
    EXPECT_EQ(50, child->getDisplayedOpacity());
}

TEST_F(ScrollViewTest, SurvivesHandlersThatRemoveIt)
{
    for (const auto fatal :
        {ScrollView::EventType::SCROLLING, ScrollView::EventType::SCROLL_TO_TOP, ScrollView::EventType::BOUNCE_TOP}) {
        for (const bool onButton : {false, true}) {
            open(D::VERTICAL, true);
            if (onButton) {
                auto* button = Button::create("r", "", "", frame);
                button->setPosition(Vec2(50, 370));
                view->addChild(button);
            }
            view->addEventListener([&](Ref*, auto type) {
                if (type == fatal && view) std::exchange(view, nullptr)->removeFromParent();
            });
            drag({50, 70}, {50, 10});
            stage.steps(20);
            EXPECT_FALSE(view);
        }
    }
}

class ListViewTest : public WidgetStage {
protected:
    /// A list of 100 x 100 points. Its rows have 100 x 30 points, and their tags are their indices.
    ListView* open(int rows)
    {
        auto* list = put(ListView::create(), 0, 0);
        list->setSize({100, 100});
        for (int i = 0; i < rows; ++i) list->pushBackCustomItem(row(i));
        return list;
    }
    static Layout* row(int tag)
    {
        auto* row = box(100, 30, tag % 2 ? Color3B::RED : Color3B::GREEN);
        row->setTag(tag);
        return row;
    }
    std::string order(const ListView& list)
    {
        stage.step();
        std::string tags;
        for (const Widget* item : list.getItems()) tags += std::to_string(item->getTag());
        float top = list.getInnerContainerSize().height;
        for (const Widget* item : list.getItems()) {
            EXPECT_FLOAT_EQ(top, item->getTopInParent()) << "row " << item->getTag();
            top = item->getBottomInParent() - list.getItemsMargin();
        }
        return tags;
    }
};

TEST_F(ListViewTest, HoldsItsItemsInOrder)
{
    auto* list = open(3);
    list->setItemsMargin(10);
    EXPECT_EQ("012", order(*list));
    EXPECT_EQ(110, list->getInnerContainerSize().height);
    list->insertCustomItem(row(3), 0);
    list->insertCustomItem(row(4), 99);
    EXPECT_EQ("30124", order(*list));
    EXPECT_EQ(190, list->getInnerContainerSize().height);
    list->removeItem(1);
    list->removeItem(-1);
    list->removeItem(4);
    EXPECT_EQ("3124", order(*list));
    list->removeChild(list->getItem(0));
    list->getItem(1)->removeFromParent();
    list->removeLastItem();
    EXPECT_EQ("1", order(*list));
    EXPECT_EQ(100, list->getInnerContainerSize().height);
    list->setItemModel(list->getItem(0));
    list->pushBackDefaultItem();
    EXPECT_EQ("11", order(*list));
    EXPECT_EQ("r", look({{50, 85}}));
    list->removeAllItems();
    EXPECT_EQ("", order(*list));
    EXPECT_EQ(".", look({{50, 85}}));
    EXPECT_EQ(Size(100, 100), list->getInnerContainerSize());
    EXPECT_FALSE(list->getItem(0));
}

TEST_F(ListViewTest, KeepsItsLengthWhenASizeReplacesItsContentSize)
{
    auto* list = ListView::create();
    list->setContentSize({100, 100});
    put(list);
    for (int i = 0; i < 5; ++i) list->pushBackCustomItem(row(i));
    stage.step();
    list->setSize({100, 60});
    EXPECT_EQ(150, list->getInnerContainerSize().height) << "games restore the position at once";
}

TEST_F(ListViewTest, ReportsTheTouchedItem)
{
    auto* list = open(5);
    auto* label = box(50, 30);
    list->getItem(1)->addChild(label);
    std::string received;
    list->addEventListener([&](Ref*, ListView::EventType type) {
        received += (type == ListView::EventType::ON_SELECTED_ITEM_START ? "+" : "-") +
                    std::to_string(list->getCurSelectedIndex());
    });
    stage.step();
    stage.tap(10, 55);
    EXPECT_EQ("+1-1", std::exchange(received, {}));
    drag({80, 90}, {80, 20});
    EXPECT_EQ("+0-0", std::exchange(received, {}));
    for (int i = 5; i < 100; ++i) list->pushBackCustomItem(row(i));
    stage.step();
    list->jumpToBottom();   // to rows that were never drawn
    stage.step();
    stage.tap(10, 15);
    EXPECT_EQ("+99-99", std::exchange(received, {}));
    list->removeAllItems();
    list->addChild(box(100, 30));   // a child, but not an item
    stage.step();
    stage.tap(80, 80);
    EXPECT_EQ("+-1--1", std::exchange(received, {}));
}

TEST_F(ListViewTest, DrawsTheVisibleRows)
{
    auto* list = open(200);
    int drawn = 0;
    struct Probe : Node {
        explicit Probe(int& count) : count(count) {}
        void draw(Renderer*, const Mat4&, bool) override { ++count; }
        int& count;
    };
    for (Widget* item : list->getItems()) {
        auto probe = makeRef<Probe>(drawn);
        item->addChild(probe);
    }
    for (const float percent : {0.0f, 30.0f, 100.0f, 31.0f, 0.0f}) {
        list->jumpToPercentVertical(percent);
        drawn = 0;
        stage.step();
        EXPECT_LE(drawn, 12);
        const float content = list->getInnerContainerSize().height;
        for (int y = 4; y < 100; y += 8) {
            const int row = int((content - y - 0.5f + positionOf(*list).y) / 30);
            EXPECT_EQ(row % 2 ? Color4B::RED : Color4B::GREEN, stage.pixel(50, y)) << percent << " % at " << y;
        }
    }
}

TEST_F(ListViewTest, DrawsRowsThatAScriptHasMoved)
{
    auto* list = open(30);
    list->setSize({150, 100});   // with space beside the rows
    stage.step();
    for (const int row : {2, 29}) {
        for (const float percent : {50.0f, 100.0f}) {
            list->jumpToPercentVertical(percent);
            stage.step();
            auto* item = list->getItem(row);
            item->setPosition(Vec2(100, 70 - positionOf(*list).y));
            EXPECT_EQ(row % 2 ? "r" : "g", look({{125, 85}})) << "row " << row << " at " << percent << " %";
            int taps = 0;
            item->addTouchEventListener([&](Ref*, auto) { ++taps; });
            stage.tap(125, 85);
            EXPECT_EQ(2, taps);
            list->requestRefreshView();   // moves the row back
            EXPECT_EQ(".", look({{125, 85}}));
        }
    }
}

TEST_F(ListViewTest, CanBeDrawnIntoATexture)
{
    auto* list = open(15);
    stage.step();
    auto* picture = RenderTexture::create(100, 450);
    picture->begin();
    list->getInnerContainer()->setPosition(Vec2::ZERO);
    list->getInnerContainer()->visit();
    picture->end();
    picture->getSprite()->setScale(1, 0.4f);
    picture->getSprite()->setPosition(Vec2(150, 90));
    stage.scene()->addChild(picture->getSprite());
    std::string rows;
    for (float y = 6; y < 180; y += 12) rows += look({{150, y}});
    EXPECT_EQ("grgrgrgrgrgrgrg", rows);
}

TEST_F(ListViewTest, DrawsAllRowsWithoutClipping)
{
    auto* list = open(7);
    list->setSize({100, 20});
    list->setPosition(Vec2(0, 180));
    EXPECT_EQ("g.", look({{50, 190}, {50, 10}}));
    list->setClippingEnabled(false);
    EXPECT_EQ("gg", look({{50, 190}, {50, 10}}));
    list->setClippingEnabled(true);
    list->getItem(0)->setLocalZOrder(99);
    EXPECT_EQ("g.", look({{50, 190}, {50, 10}})) << "a raised row keeps its position";
}

TEST_F(ListViewTest, KeepsTheEventsOfARefreshForTheNextFrame)
{
    auto* list = open(9);
    stage.steps(2);
    int received = 0;
    static_cast<ScrollView*>(list)->addEventListener([&](Ref*, auto) {
        ++received;
        stage.scene()->removeAllChildren();   // not allowed while the scene graph is visited
    });
    list->pushBackCustomItem(row(1));
    stage.step();
    EXPECT_EQ(0, received);
    stage.step();
    EXPECT_LT(0, received);

    list = open(9);
    list->refreshView();   // a refresh by a script sends its events at once, so later listeners don't get them
    static_cast<ScrollView*>(list)->addEventListener([](Ref*, auto) { ADD_FAILURE(); });
    stage.steps(2);
}

// The percentages refer to the size of the list, not to the total length of the rows.
TEST_F(ListViewTest, KeepsRowSizesInPercent)
{
    auto* list = open(9);
    for (Widget* item : list->getItems()) {
        item->setSizeType(Widget::SizeType::PERCENT);
        item->setSizePercent({1, 0.5f});
    }
    for (const float height : {100, 60, 200}) {
        list->setSize({80, height});
        list->pushBackCustomItem(row(9));
        stage.steps(3);
        EXPECT_EQ(Size(80, height / 2), list->getItem(8)->getSize());
        EXPECT_EQ(9 * height / 2 + (list->getItems().size() - 9) * 30, list->getInnerContainerSize().height);
    }

    // Layout files contain the length of the content in the editor. The percentages refer to that length.
    list->setInnerContainerSize({80, 1000});
    list->setSize({80, 100});
    auto* copy = static_cast<ListView*>(put(list->clone(), 0, 0));
    stage.steps(3);
    for (const ListView* each : {list, copy}) EXPECT_EQ(Size(80, 500), each->getItem(8)->getSize());
}

TEST_F(ListViewTest, ScrollsToItemsThatWereAddedJustBefore)
{
    auto* list = open(9);
    for (const float seconds : {0.0f, 0.01f}) {
        list->pushBackCustomItem(row(9));
        list->scrollToBottom(seconds, false);
        stage.steps(3);
        EXPECT_EQ(0, list->getInnerContainer()->getBottomInParent());
    }
}

class PageViewTest : public WidgetStage {
protected:
    PageViewTest()
    {
        book->setSize({100, 100});
        book->addEventListener([this](Ref*, auto) { turned += std::to_string(book->getCurPageIndex()); });
        for (const auto& color : {Color3B::RED, Color3B::GREEN, Color3B::BLUE}) book->addPage(box(10, 10, color));
    }
    /// The colour in the middle of the view after this number of frames.
    std::string shownAfter(int frames)
    {
        stage.steps(frames);
        return look({{50, 50}});
    }

    PageView* book = put(PageView::create(), 0, 0);
    std::string turned;
};

TEST_F(PageViewTest, TurnsItsPages)
{
    EXPECT_EQ("r", shownAfter(1));
    drag({90, 50}, {45, 50});
    EXPECT_EQ("r", shownAfter(13)) << "less than half";
    drag({90, 50}, {30, 50});
    EXPECT_EQ("g", shownAfter(13));
    drag({10, 50}, {90, 50});
    EXPECT_EQ("r", shownAfter(13));
    drag({10, 50}, {90, 50});
    EXPECT_EQ("r", shownAfter(0)) << "there is nothing before it";
    stage.steps(13);
    EXPECT_EQ("0100", std::exchange(turned, {}));
    stage.touchBegan(90, 50, 0);
    stage.touchMoved(60, 50, 0);
    stage.touchBegan(50, 50, 1);   // a second touch taps the page
    stage.touchEnded(50, 50, 1);
    stage.touchMoved(30, 50, 0);
    stage.touchEnded(30, 50, 0);
    EXPECT_EQ("g", shownAfter(13));
    EXPECT_EQ("1", std::exchange(turned, {}));
    book->scrollToPage(2);
    book->scrollToPage(3);
    EXPECT_EQ("b", shownAfter(13));
    EXPECT_EQ("2", turned);
}

TEST_F(PageViewTest, FinishesATurnDuringATouch)
{
    stage.step();
    book->scrollToPage(1);
    stage.step();
    drag({90, 50}, {30, 50}, 14);   // a second swipe, before the page has arrived
    EXPECT_EQ("b", shownAfter(13));
    EXPECT_EQ("12", std::exchange(turned, {}));
    stage.tap(50, 50);
    stage.step();
    EXPECT_EQ("2", turned) << "a page that has arrived doesn't turn again";
    book->scrollToPage(1);
    stage.steps(3);
    stage.tap(50, 50);
    stage.steps(13);
    EXPECT_EQ(1, book->getCurPageIndex()) << "a tap doesn't turn a page back";
}

TEST_F(PageViewTest, KeepsItsIndexWithinItsPages)
{
    book->scrollToPage(2);
    stage.steps(5);
    book->removePageAtIndex(2);   // while the page is turning
    EXPECT_EQ("g", shownAfter(13));
    EXPECT_EQ(1, book->getCurPageIndex());
    book->getPage(1)->removeFromParent();
    EXPECT_EQ(0, book->getCurPageIndex());
    book->removeAllPages();
    book->addWidgetToPage(box(100, 100, Color3B::BLUE), 5, false);
    EXPECT_EQ(0, book->getPages().size());
    book->addWidgetToPage(box(100, 100, Color3B::BLUE), 5, true);
    EXPECT_EQ("b", shownAfter(1));
    book->insertPage(box(0, 0, Color3B::GREEN), 0);
    EXPECT_EQ("g", shownAfter(1));
    EXPECT_EQ(2, book->getPages().size());
}

/// A list on a page: the direction of the touch decides which of them scrolls, both on a row and beside the rows.
TEST_F(PageViewTest, SharesTouchesWithAListInIt)
{
    auto* list = ListView::create();
    list->setSize({100, 100});
    for (int i = 0; i < 3; ++i) list->pushBackCustomItem(box(60, 50));
    book->getPage(0)->addChild(list);
    stage.step();
    stage.tap(50, 50);
    drag({50, 50}, {50, 70});
    stage.steps(60);
    EXPECT_EQ("", turned) << "touches on rows don't turn the page";
    for (const float x : {50.0f, 90.0f}) {
        list->jumpToTop();
        stage.touchBegan(x, 50);
        stage.touchMoved(x - 2, 60);
        stage.touchMoved(x - 40, 70);
        EXPECT_EQ(0, book->getPage(0)->getPosition().x);
        EXPECT_GT(positionOf(*list).y, -50);
        stage.touchEnded(x - 40, 70);
        stage.steps(60);

        list->jumpToTop();
        stage.touchBegan(x, 50);
        stage.touchMoved(x - 10, 52);
        stage.touchMoved(x - 40, 70);
        EXPECT_LT(book->getPage(0)->getPosition().x, -25);
        EXPECT_EQ(-50, positionOf(*list).y);
        stage.touchEnded(x - 40, 70);
        stage.steps(13);
        EXPECT_EQ(0, book->getPage(0)->getPosition().x);
    }
}

}
