// Measures frames full of widgets, as a ratio to frames with 5000 widgets that don't change. Run it in the root folder
// of the project. With an argument, it only measures the lines whose names contain it.
#include "bench/Times.h"
#include "engine/file/FileUtils.h"
#include "engine/ui/Button.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/rich/RichTextBox.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/text/Text.h"
#include "tests/support/Stage.h"

#include <cstdio>
#include <filesystem>
#include <functional>

using namespace cc;
using namespace cc::ui;

namespace {

constexpr int width = 960, height = 640, frames = 300, framesInTurn = 30;
constexpr const char* font = "text/res/fonts/MicroHei.ttf";

/// Seven widgets: two images, three texts and a button in a panel.
Layout* makeRow()
{
    auto* row = Layout::create();
    row->setSize({400, 50});
    row->setBackGroundColorType(Layout::BackGroundColorType::SOLID);
    const auto add = [&](Widget* widget, float x) {
        widget->setPosition(Vec2(x, 25));
        row->addChild(widget);
    };
    add(ImageView::create("widgets/res/star.png"), 25);
    add(ImageView::create("widgets/res/ball.png"), 70);
    for (const float x : {130, 200, 270}) add(Text::create("Text", font, 16), x);
    add(Button::create("widgets/res/button.png"), 350);
    return row;
}

class Bench {
public:
    explicit Bench(std::string_view word) : _word(word)
    {
        _stage.director()->setProjection(Director::Projection::_2D);
        FileUtils::getInstance()->setSearchPaths({std::filesystem::absolute("tests/games/")});
        std::puts("                                     frame  x still   99th %  allocations");
    }

    void run()
    {
        const auto nothing = [](Node*, int) {};
        const auto scroll = [](Node* root, int frame) {   // up and down, as fast as a fling
            if (frame % framesInTurn != 0) return;
            auto* list = static_cast<ListView*>(root);
            const float points = frame / framesInTurn % 2 ? 0 : 500;
            list->scrollToPercentVertical(100 * points / (list->getInnerContainerSize().height - height), 0.5f, false);
        };
        const auto jump = [](Node* root, int frame) {
            static_cast<ListView*>(root)->jumpToPercentVertical(float(frame % 100));
        };
        _still = buttons(5000);

        compare("5000 widgets, still", buttons(5000), nothing);
        compare("list of 100 rows, scrolling", seen(list(100)), scroll);
        compare("list of 10000 rows, scrolling", seen(list(10000)), scroll);
        compare("list of 10000 rows, all rows new", list(10000), jump);
        compare("30 panels that clip", panels(30), nothing);
        compare("1000 rows copied and shown", Node::create(), [row = RefPtr(makeRow())](Node* root, int) {
            root->removeAllChildren();
            for (int i = 0; i < 1000; ++i) root->addChild(row->clone());
        });
        compare("presses and moves over 5000", buttons(5000), [this](Node*, int frame) {
            const auto x = float(frame * 37 % width), y = float(frame * 61 % height);
            _stage.touchBegan(x, y);
            _stage.touchMoved(x + 1, y);
            _stage.touchEnded(x + 1, y);
        });
        const auto press = [this](Node*, int frame) {
            const auto y = float(frame * 61 % height);
            _stage.touchBegan(200, y);
            _stage.touchEnded(200, y);
        };
        compare("presses in a list of 10000 rows", list(10000), press);
        compare("the same, once scrolled through", seen(list(10000)), press);
        compare("one row in and one out of 5000", list(5000), [](Node* root, int) {
            auto* list = static_cast<ListView*>(root);
            list->removeItem(0);
            list->pushBackDefaultItem();
        });
        compare("500 lines of chat, new", Node::create(), [](Node* root, int frame) {
            root->removeAllChildren();
            for (int i = 0; i < 500; ++i) {
                const std::string number = std::to_string(frame * 500 + i);
                root->addChild(RichTextBox::create("<color=FFC850FF>Player " + number +
                                                       "</color>: a line of chat that is too long for its "
                                                       "<u>row</u>, so that it has to be wrapped there",
                    font, 16, {400, 50}));
            }
        });
    }

private:
    void compare(const char* name, Node* root, const std::function<void(Node* root, int frame)>& update)
    {
        if (std::string_view(name).find(_word) == std::string_view::npos) return;
        const RefPtr keep(root);
        Times still, widgets;
        for (int frame = 0; frame < frames; ++frame) {
            if (frame % framesInTurn == 0) {   // so that a busy machine slows down both
                show(_still);
                for (int i = 0; i < framesInTurn; ++i) still.measure([&] { _stage.step(); });
                show(root);
            }
            widgets.measure([&] {
                update(root, frame);
                _stage.step();
            });
        }
        std::printf("%-34s %5.2f ms %8.2f %8.2f %12.1f\n", name, widgets.part(0.5), widgets.part(0.5) / still.part(0.5),
            widgets.part(0.99), widgets.getAllocations());
        _stage.scene()->removeAllChildren();
    }

    void show(Node* root)
    {
        _stage.scene()->removeAllChildrenWithCleanup(false);
        _stage.scene()->addChild(root);
        _stage.steps(2);
    }

    /// Scrolls through the whole list, because each row sets its texts when it is first drawn.
    RefPtr<ListView> seen(ListView* list)
    {
        const RefPtr keep(list);
        show(list);
        const float length = list->getInnerContainerSize().height;
        for (float y = 0; y < length; y += height) {
            list->jumpToPercentVertical(100 * y / length);
            _stage.step();
        }
        list->jumpToTop();
        return keep;
    }

    static Node* buttons(int number)
    {
        auto* root = Node::create();
        for (int i = 0; i < number; ++i) {
            auto* button = Button::create("widgets/res/ball.png");
            button->setPosition(Vec2(float(i * 37 % width), float(i * 61 % height)));
            button->setScale(0.2f);
            root->addChild(button);
        }
        return root;
    }
    static ListView* list(int rows)
    {
        auto* list = ListView::create();
        list->setSize({400, height});
        list->setItemModel(makeRow());
        for (int i = 0; i < rows; ++i) list->pushBackDefaultItem();
        return list;
    }
    static Node* panels(int number)
    {
        auto* root = Node::create();
        for (int i = 0; i < number; ++i) {
            auto* panel = makeRow();
            panel->setClippingEnabled(true);
            panel->setPosition(Vec2(float(i * 37 % 500), float(i * 20)));
            root->addChild(panel);
        }
        return root;
    }

    const std::string_view _word;
    test::Stage _stage{width, height};
    RefPtr<Node> _still;
};

}

int main(int count, char** arguments) { Bench(count > 1 ? arguments[1] : "").run(); }
