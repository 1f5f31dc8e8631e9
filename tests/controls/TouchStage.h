#pragma once

#include "engine/2d/menu/Menu.h"
#include "engine/controls/ControlSlider.h"
#include "engine/controls/ControlStepper.h"
#include "engine/controls/ControlSwitch.h"
#include "engine/controls/EditBox.h"
#include "engine/controls/TableView.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/Slider.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"
#include "tests/controls/ControlStage.h"

/// A window in which a test touches one node. The node may be in a container that scrolls.
class TouchStage : public ControlStage {
public:
    using Type = cc::ui::Widget::TouchEventType;
    using Offset = std::function<cc::Vec2()>;   // how far a container has scrolled

    static constexpr cc::Vec2 middle{100, 50};   // of the touched node, in the window as well as in its row

    /// A kind of node that players touch.
    struct Target {
        const char* name;
        std::function<cc::Node*(TouchStage&)> create;
    };
    /// A container in which a touch may scroll instead of tapping.
    struct Container {
        const char* name;
        Offset (*add)(TouchStage&, cc::Node* target);   // creates the container around the target
        cc::Vec2 direction;                             // a swipe that scrolls it
    };

    static std::vector<Target> getTapTargets()
    {
        using namespace cc;
        using namespace cc::extension;
        return {
            {"ccui.Button", [](TouchStage& test) { return test.record(ui::Button::create("r", "", "", frame)); }},
            {"ccui.Layout",
                [](TouchStage& test) {
                    auto* row = ui::Layout::create();
                    row->setSize({40, 20});
                    row->setAnchorPoint({0.5f, 0.5f});
                    return test.record(row);
                }},
            {"ccui.CheckBox",
                [](TouchStage& test) { return test.record(ui::CheckBox::create("r", "", "g", "", "", frame)); }},
            {"cc.ControlButton",
                [](TouchStage& test) -> Node* {
                    auto* button = ControlButton::create(background("r"));
                    button->setPreferredSize({40, 20});
                    button->addTargetWithActionForControlEvents(
                        nullptr,
                        [&test](Ref*, int event) {
                            test.heard += event == Control::TOUCH_DOWN        ? 'b'
                                          : event == Control::TOUCH_UP_INSIDE ? 'e'
                                                                              : 'c';
                        },
                        Control::TOUCH_DOWN | Control::TOUCH_UP_INSIDE | Control::TOUCH_UP_OUTSIDE |
                            Control::TOUCH_CANCEL);
                    return button;
                }},
            {"cc.EditBox",
                [](TouchStage& test) -> Node* {
                    auto* box = EditBox::create({40, 20}, background("r"));
                    box->onEvent = [&test](
                                       std::string_view event, EditBox*) { test.heard += event == "began" ? "e" : ""; };
                    box->addTargetWithActionForControlEvents(
                        nullptr, [&test](Ref*, int) { test.heard += 'c'; }, Control::TOUCH_CANCEL);
                    return box;
                }},
            {"cc.Menu",
                [](TouchStage& test) -> Node* {
                    auto* item = autoreleased<MenuItem>();
                    item->initWithCallback([&test](Ref*) { test.heard += 'e'; });
                    item->setContentSize({40, 20});
                    return Menu::createWithArray({item});
                }},
        };
    }

    /// Nodes that keep a touch that moves, unless it has stopped a scrolling list.
    static std::vector<Target> getDragTargets()
    {
        using namespace cc;
        using namespace cc::extension;
        return {
            {"cc.ControlSwitch",
                [](TouchStage& test) {
                    return test.recordValue(
                        ControlSwitch::create(sprite("w"), sprite("r"), sprite("g"), sprite("b"), nullptr, nullptr));
                }},
            {"cc.ControlStepper",
                [](TouchStage& test) { return test.recordValue(ControlStepper::create(sprite("r"), sprite("g"))); }},
            {"cc.ControlSlider",
                [](TouchStage& test) {
                    return test.recordValue(ControlSlider::create(sprite("r"), sprite("g"), sprite("b")));
                }},
            {"ccui.Slider",
                [](TouchStage& test) -> Node* {
                    auto* slider = ui::Slider::create();
                    slider->loadBarTexture("r", frame);
                    slider->loadSlidBallTextureNormal("g", frame);
                    slider->setPercent(50);
                    slider->addEventListener([&test](Ref*, auto) { test.heard += 'v'; });
                    return slider;
                }},
        };
    }

    /// Containers that scroll vertically.
    static std::vector<Container> getLists()
    {
        using cc::Node;
        return {
            {"ccui.ListView", [](TouchStage& test, Node* target) { return test.fill(test.makeList(), target); },
                {0, 60}},
            {"plain node in a ccui.ListView",
                [](TouchStage& test, Node* target) {
                    auto* node = Node::create();
                    node->addChild(target);
                    target->setPosition(cc::Vec2::ZERO);
                    return test.fill(test.makeList(), node);
                },
                {0, 60}},
            {"cc.TableView", [](TouchStage& test, Node* target) { return test.fill(test.makeTable(), target); },
                {0, 60}},
            {"ccui.ListView on a page",
                [](TouchStage& test, Node* target) { return test.fill(test.onPage(test.makeList()), target); },
                {0, 60}},
            {"cc.TableView on a page",
                [](TouchStage& test, Node* target) { return test.fill(test.onPage(test.makeTable()), target); },
                {0, 60}},
        };
    }

    /// Containers around a list, which scroll horizontally.
    static std::vector<Container> getPages()
    {
        using cc::Node;
        using cc::extension::ScrollView;
        return {
            {"page around a ccui.ListView",
                [](TouchStage& test, Node* target) {
                    test.fill(test.onPage(test.makeList()), target);
                    return test.getPageOffset();
                },
                {-60, 0}},
            {"page around a cc.TableView",
                [](TouchStage& test, Node* target) {
                    test.fill(test.onPage(test.makeTable()), target);
                    return test.getPageOffset();
                },
                {-60, 0}},
            {"page around a cc.ScrollView",
                [](TouchStage& test, Node* target) {
                    auto* view = test.onPage(ScrollView::create({200, 200}));
                    view->setContentSize({200, 1000});
                    view->addChild(target);
                    target->setPosition(middle);
                    return test.getPageOffset();
                },
                {-60, 0}},
            {"cc.ScrollView around a ccui.ListView",
                [](TouchStage& test, Node* target) {
                    auto* list = test.makeList();
                    test.fill(list, target);
                    auto* view = ScrollView::create({200, 200});
                    view->setContentSize({600, 200});
                    view->setDirection(ScrollView::Direction::HORIZONTAL);
                    view->addChild(list);
                    test.stage.scene()->addChild(view);
                    return Offset([view] { return view->getContentOffset(); });
                },
                {-60, 0}},
        };
    }

    static std::vector<Container> getContainers()
    {
        auto containers = getLists();
        std::ranges::copy(getPages(), std::back_inserter(containers));
        return containers;
    }

    /// The name of a parameter in the name of its test.
    static std::string getTestName(std::string name)
    {
        std::ranges::replace_if(
            name, [](char letter) { return !std::isalnum(letter); }, '_');
        return name;
    }

    /// Letters: began, moved, ended, cancelled, value changed; R for a tap on a row of a table.
    std::string heard;

protected:
    // ---- nodes that write their events into `heard`

    cc::ui::Widget* record(cc::ui::Widget* widget)
    {
        widget->addTouchEventListener([this](cc::Ref*, Type type) { heard += "bmec"[int(type)]; });
        return widget;
    }
    cc::Node* recordValue(cc::extension::Control* control)
    {
        control->addTargetWithActionForControlEvents(
            nullptr, [this](cc::Ref*, int) { heard += 'v'; }, cc::extension::Control::VALUE_CHANGED);
        return control;
    }
    /// A piece of a puzzle, in the middle. If it is draggable, it follows the touch.
    cc::ui::Widget* makePiece(cc::Node* parent, bool isDraggable)
    {
        auto* piece = cc::ui::Layout::create();
        piece->setSize({100, 40});
        piece->setAnchorPoint({0.5f, 0.5f});
        piece->setPosition(middle);
        piece->addTouchEventListener([=, this](cc::Ref*, Type type) {
            heard += "bmec"[int(type)];
            if (isDraggable && type == Type::MOVED)
                piece->setPosition(piece->getParent()->convertToNodeSpace(piece->getTouchMovePos()));
        });
        parent->addChild(piece);
        target = piece;
        return piece;
    }

    // ---- containers of 200 x 200 points, with 10 rows of 100 points

    cc::ui::ListView* makeList()
    {
        auto* list = cc::ui::ListView::create();
        list->setSize({200, 200});
        for (int i = 0; i < 10; ++i) {
            auto* row = cc::ui::Layout::create();
            row->setSize({200, 100});
            list->pushBackCustomItem(row);
        }
        return list;
    }
    cc::extension::TableView* makeTable()
    {
        using cc::extension::TableView, cc::extension::TableViewCell;
        struct Rows : cc::extension::TableSource {
            std::ptrdiff_t countRows(TableView&) override { return 10; }
            std::function<cc::Size(std::ptrdiff_t)> getSizes(TableView&) override
            {
                return [](std::ptrdiff_t) { return cc::Size(200, 100); };
            }
            TableViewCell* makeCell(TableView&, std::ptrdiff_t) override { return TableViewCell::create(); }
        };
        auto* table = TableView::create(std::make_shared<Rows>(), {200, 200});
        table->onCell = [this](TableView*, TableViewCell*, TableView::CellEvent event) {
            if (event == TableView::CellEvent::TOUCHED) heard += 'R';
        };
        return table;
    }
    template<class T> T* onPage(T* list)
    {
        pages = cc::ui::PageView::create();
        pages->setSize({200, 200});
        for (int i = 0; i < 2; ++i) pages->addPage(cc::ui::Layout::create());
        pages->addEventListener([this](cc::Ref*, auto) { ++turnedPages; });
        pages->getPage(0)->addChild(list);
        stage.scene()->addChild(pages);
        return list;
    }
    Offset getPageOffset() const
    {
        return [page = pages->getPage(0)] { return page->getPosition(); };
    }

    /// Puts a node into the second row from the top, or the second visible one of a table.
    Offset fill(cc::ui::ListView* list, const cc::RefPtr<cc::Node>& node)
    {
        if (!list->getParent()) stage.scene()->addChild(list);
        list->jumpToTop();
        stage.step();
        list->getItem(1)->addChild(node);
        node->setPosition(middle);
        return [list] { return list->getInnerContainer()->getPosition(); };
    }
    Offset fill(cc::extension::TableView* table, const cc::RefPtr<cc::Node>& node)
    {
        if (!table->getParent()) stage.scene()->addChild(table);
        table->cellAtIndex(8)->addChild(node);
        node->setPosition(middle);
        return [table] { return table->getContentOffset(); };
    }

    // ---- playing

    /// Creates a target in a container, runs `act`, and returns the events that the target got, except "began" and
    /// "moved".
    std::string play(const Container& container, const Target& kind, const std::function<void()>& act)
    {
        stage.scene()->removeAllChildren();
        pages = nullptr;
        const cc::RefPtr created = kind.create(*this);   // a list takes a frame before it has rows
        target = created;
        getOffset = container.add(*this, created);
        stage.steps(2);
        const cc::Vec2 start = getOffset();
        heard.clear();
        act();
        scrolled = getOffset() - start;
        std::erase_if(heard, [](char letter) { return letter == 'b' || letter == 'm'; });
        return heard;
    }
    /// The same with the target in a plain node.
    std::string play(const Target& kind, const std::function<void()>& act)
    {
        const Container dialog{"dialog",
            [](TouchStage& test, cc::Node* target) {
                auto* dialog = cc::Node::create();
                test.stage.scene()->addChild(dialog);
                dialog->addChild(target);
                target->setPosition(middle);
                return Offset([] { return cc::Vec2::ZERO; });
            },
            {}};
        return play(dialog, kind, act);
    }

    void press()
    {
        last = middle;
        stage.touchBegan(middle.x, middle.y);
    }
    /// Moves the touch to positions relative to the middle, one in each frame.
    void move(std::initializer_list<cc::Vec2> offsets)
    {
        for (const cc::Vec2& offset : offsets) {
            stage.step();
            last = middle + offset;
            stage.touchMoved(last.x, last.y);
        }
    }
    void lift() { stage.touchEnded(last.x, last.y); }
    void swipe(const cc::Vec2& offset)
    {
        press();
        for (int i = 1; i <= 6; ++i) move({offset * (i / 6.0f)});
        lift();
    }
    /// Flicks a list, beside the target, so that it goes on scrolling.
    void fling()
    {
        stage.touchBegan(190, 5);
        for (int y = 9; y <= 25; y += 4) {
            stage.step();
            stage.touchMoved(190, y);
        }
        stage.touchEnded(190, 25);
        stage.steps(3);
    }

    std::string takeHeard() { return std::exchange(heard, {}); }

    cc::Node* target = nullptr;
    Offset getOffset;         // of the container
    cc::Vec2 scrolled;        // by the last `play`
    cc::Vec2 last = middle;   // position of the touch
    cc::ui::PageView* pages = nullptr;
    int turnedPages = 0;
};
