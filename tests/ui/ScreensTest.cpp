#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/Slider.h"
#include "engine/ui/rich/RichTextBox.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/text/TextField.h"
#include "tests/ui/WidgetStage.h"

#include <malloc.h>

using namespace cc;
using namespace cc::ui;

namespace {

/// Opens, uses, refills and closes screens, as in a long game. In many rounds, an event handler closes or refills the
/// screen.
class ScreensTest : public WidgetStage {
protected:
    Layout* open()
    {
        auto* screen = put(Layout::create(), 0, 0);
        screen->setSize({200, 200});
        screen->setClippingEnabled(true);
        auto* book = PageView::create();
        book->setSize({200, 100});
        screen->addChild(book);
        list = ListView::create();
        list->setSize({100, 100});
        list->setBounceEnabled(true);
        auto* row = Button::create("r", "g", "b", frame);
        row->setTitleText("row");
        list->setItemModel(row);
        fill();
        book->addWidgetToPage(list, 0, true);
        book->addWidgetToPage(RichTextBox::create("<link=\"x\"><u>rich</u></link>", "Sans", 12, {100, 50}), 1, true);

        auto* slider = Slider::create();
        slider->loadSlidBallTextureNormal("r", frame);
        const auto add = [&](Widget* widget, float x) {
            widget->setPosition(Vec2(x, 150));
            screen->addChild(widget);
        };
        add(CheckBox::create("r", "g", "b", "w", "b", frame), 20);
        add(slider, 70);
        add(TextField::create("name", "Sans", 10), 120);
        add(Text::create("text", "Sans", 10), 170);
        return screen;
    }
    void fill()
    {
        for (int i = 0; i < 8; ++i) list->pushBackDefaultItem();
    }
    void play(int round)
    {
        Layout* screen = open();
        stage.step();
        const auto leave = [&] {
            if (screen) std::exchange(screen, nullptr)->removeFromParent();
        };
        const auto refill = [&] {
            list->removeAllItems();
            fill();
        };
        int events = 0;
        const auto act = [&] {   // in each round during another event
            if (++events != round % 23) return;
            if (round % 2) leave();
            else if (screen) refill();
        };
        for (Node* child : screen->getChildren())
            static_cast<Widget*>(child)->addTouchEventListener([&](Ref*, auto) { act(); });
        static_cast<ScrollView*>(list)->addEventListener([&](Ref*, auto) { act(); });
        list->addEventListener([&](Ref*, auto) { act(); });
        drag({20, 50}, {20, 95}, 2);
        stage.tap(20, 150);
        drag({70, 150}, {90, 150}, 2);
        drag({150, 50}, {20, 50}, 2);
        stage.step();
        leave();
        stage.step();
    }

    ListView* list = nullptr;
};

TEST_F(ScreensTest, DoNotLeakMemory)
{
    constexpr int rounds = 92;   // closes and refills the screen twice during each of 23 events
    const auto growth = [&] {
        const std::ptrdiff_t before = mallinfo2().uordblks;
        for (int round = 0; round < rounds; ++round) play(round);
        return std::ptrdiff_t(mallinfo2().uordblks) - before;
    };
    growth();   // fills the caches

    // A leak appears in both measurements. The graphics driver sometimes allocates another buffer, but only in one of
    // them.
    EXPECT_LE(std::min(growth(), growth()), 8'000);
}

}
