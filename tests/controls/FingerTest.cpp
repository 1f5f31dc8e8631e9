#include "engine/2d/menu/Menu.h"
#include "engine/controls/ControlSlider.h"
#include "engine/controls/ControlStepper.h"
#include "engine/controls/ControlSwitch.h"
#include "engine/controls/EditBox.h"
#include "engine/controls/TableView.h"
#include "engine/event/EventDispatcher.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/Slider.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"
#include "tests/controls/ControlStage.h"

using namespace cc;
using namespace cc::extension;

namespace {

/// Each thing that can be tapped, in each thing that scrolls: a finger that scrolls taps nothing, and one that taps may
/// tremble.
class FingerTest : public ControlStage {
protected:
    static constexpr Vec2 place{100, 50};   // of the thing, in the window as well as in its row

    struct Thing {
        const char* name;
        std::function<Node*(FingerTest&)> make;   // with its middle where it is put
    };
    const std::vector<Thing> things{
        {"ccui.Button",
            [](FingerTest& test) {
                auto* button = ui::Button::create("r", "", "", frame);
                button->addTouchEventListener([&test](Ref*, auto type) { test.heard += "bmec"[int(type)]; });
                return button;
            }},
        {"ccui.Layout",
            [](FingerTest& test) {
                auto* row = ui::Layout::create();
                row->setSize({40, 20});
                row->setAnchorPoint({0.5f, 0.5f});
                row->addTouchEventListener([&test](Ref*, auto type) { test.heard += "bmec"[int(type)]; });
                return row;
            }},
        {"ccui.CheckBox",
            [](FingerTest& test) {
                auto* box = ui::CheckBox::create("r", "", "g", "", "", frame);
                box->addTouchEventListener([&test](Ref*, auto type) { test.heard += "bmec"[int(type)]; });
                return box;
            }},
        {"cc.ControlButton",
            [](FingerTest& test) {
                auto* button = ControlButton::create(background("r"));
                button->setPreferredSize({40, 20});
                button->addTargetWithActionForControlEvents(
                    nullptr,
                    [&test](Ref*, int event) {
                        test.heard += event == Control::TOUCH_DOWN        ? 'b'
                                      : event == Control::TOUCH_UP_INSIDE ? 'e'
                                                                          : 'c';
                    },
                    Control::TOUCH_DOWN | Control::TOUCH_UP_INSIDE | Control::TOUCH_UP_OUTSIDE | Control::TOUCH_CANCEL);
                return button;
            }},
        {"cc.EditBox",
            [](FingerTest& test) {
                auto* box = EditBox::create({40, 20}, background("r"));
                box->onEvent = [&test](std::string_view event, EditBox*) { test.heard += event == "began" ? "e" : ""; };
                box->addTargetWithActionForControlEvents(
                    nullptr, [&test](Ref*, int) { test.heard += 'c'; }, Control::TOUCH_CANCEL);
                return box;
            }},
        {"cc.Menu",
            [](FingerTest& test) {
                auto* item = autoreleased<MenuItem>();
                item->initWithCallback([&test](Ref*) { test.heard += 'e'; });
                item->setContentSize({40, 20});
                return Menu::createWithArray({item});
            }},
    };

    /// They keep a finger in a list that rests.
    const std::vector<Thing> followers{
        {"cc.ControlSwitch",
            [](FingerTest& test) {
                return test.tellsValue(
                    ControlSwitch::create(sprite("w"), sprite("r"), sprite("g"), sprite("b"), nullptr, nullptr));
            }},
        {"cc.ControlStepper",
            [](FingerTest& test) { return test.tellsValue(ControlStepper::create(sprite("r"), sprite("g"))); }},
        {"cc.ControlSlider",
            [](FingerTest& test) {
                return test.tellsValue(ControlSlider::create(sprite("r"), sprite("g"), sprite("b")));
            }},
        {"ccui.Slider",
            [](FingerTest& test) {
                auto* slider = ui::Slider::create();
                slider->loadBarTexture("r", frame);
                slider->loadSlidBallTextureNormal("g", frame);
                slider->setPercent(50);
                slider->addEventListener([&test](Ref*, auto) { test.heard += 'v'; });
                return slider;
            }},
    };
    Node* tellsValue(Control* control)
    {
        control->addTargetWithActionForControlEvents(
            nullptr, [this](Ref*, int) { heard += 'v'; }, Control::VALUE_CHANGED);
        return control;
    }

    struct Place {
        const char* name;
        std::function<std::function<Vec2()>(FingerTest&, Node* thing)> make;   // answers how far it has scrolled
        Vec2 way;                                                              // in which it scrolls
    };
    const std::vector<Place> places{
        {"a ccui.ListView", [](FingerTest& test, Node* thing) { return test.fill(test.makeList(), thing); }, {0, 60}},
        {"a plain node in a ccui.ListView",
            [](FingerTest& test, Node* thing) { return test.fill(test.makeList(), wrap(thing)); }, {0, 60}},
        {"a cc.TableView", [](FingerTest& test, Node* thing) { return test.fill(test.makeTable(), thing); }, {0, 60}},
        {"a list on a page, along the list",
            [](FingerTest& test, Node* thing) { return test.fill(test.onPage(test.makeList()), thing); }, {0, 60}},
        {"a table on a page, along the table",
            [](FingerTest& test, Node* thing) { return test.fill(test.onPage(test.makeTable()), thing); }, {0, 60}},
        {"a list on a page",
            [](FingerTest& test, Node* thing) {
                test.fill(test.onPage(test.makeList()), thing);
                return test.pages();
            },
            {-60, 0}},
        {"a table on a page",
            [](FingerTest& test, Node* thing) {
                test.fill(test.onPage(test.makeTable()), thing);
                return test.pages();
            },
            {-60, 0}},
        {"a cc.ScrollView on a page",
            [](FingerTest& test, Node* thing) {
                auto* view = test.onPage(ScrollView::create({200, 200}));
                view->setContentSize({200, 1000});
                view->addChild(thing);
                thing->setPosition(place);
                return test.pages();
            },
            {-60, 0}},
        {"a list in a cc.ScrollView",
            [](FingerTest& test, Node* thing) {
                auto* list = test.makeList();
                test.fill(list, thing);
                auto* view = ScrollView::create({200, 200});
                view->setContentSize({600, 200});
                view->setDirection(ScrollView::Direction::HORIZONTAL);
                view->addChild(list);
                test.stage.scene()->addChild(view);
                return std::function([view] { return view->getContentOffset(); });
            },
            {-60, 0}},
    };

    const Place dialog{"a dialog",
        [](FingerTest& test, Node* made) {
            auto* dialog = Node::create();
            test.stage.scene()->addChild(dialog);
            dialog->addChild(made);
            made->setPosition(place);
            test.thing = made;
            return std::function([] { return Vec2::ZERO; });
        },
        {}};

    static Node* wrap(Node* thing)
    {
        auto* node = Node::create();
        node->addChild(thing);
        thing->setPosition(Vec2::ZERO);
        return node;
    }
    ui::ListView* makeList()
    {
        auto* list = ui::ListView::create();
        list->setSize({200, 200});
        for (int i = 0; i < 10; ++i) {
            auto* row = ui::Layout::create();
            row->setSize({200, 100});
            list->pushBackCustomItem(row);
        }
        return list;
    }
    ui::Widget* makePiece(Node* parent, bool isDragged)
    {
        auto* piece = ui::Layout::create();
        piece->setSize({100, 40});
        piece->setAnchorPoint({0.5f, 0.5f});
        piece->setPosition(place);
        piece->addTouchEventListener([=, this](Ref*, ui::Widget::TouchEventType type) {
            heard += "bmec"[int(type)];
            if (isDragged && type == ui::Widget::TouchEventType::MOVED)
                piece->setPosition(piece->getParent()->convertToNodeSpace(piece->getTouchMovePos()));
        });
        parent->addChild(piece);
        thing = piece;
        return piece;
    }
    struct Rows : TableSource {
        std::ptrdiff_t countRows(TableView&) override { return 10; }
        std::function<Size(std::ptrdiff_t)> getSizes(TableView&) override
        {
            return [](std::ptrdiff_t) { return Size(200, 100); };
        }
        TableViewCell* makeCell(TableView&, std::ptrdiff_t) override { return TableViewCell::create(); }
    };
    TableView* makeTable()
    {
        auto* table = TableView::create(std::make_shared<Rows>(), {200, 200});
        table->onCell = [this](TableView*, TableViewCell*, TableView::CellEvent event) {
            if (event == TableView::CellEvent::TOUCHED) heard += 'R';
        };
        return table;
    }
    template<class T> T* onPage(T* list)
    {
        book = ui::PageView::create();
        book->setSize({200, 200});
        for (int i = 0; i < 2; ++i) book->addPage(ui::Layout::create());
        book->addEventListener([this](Ref*, auto) { ++turned; });
        book->getPage(0)->addChild(list);
        stage.scene()->addChild(book);
        return list;
    }
    std::function<Vec2()> pages() const
    {
        return [page = book->getPage(0)] { return page->getPosition(); };
    }
    std::function<Vec2()> fill(ui::ListView* list, const RefPtr<Node>& thing)
    {
        if (!list->getParent()) stage.scene()->addChild(list);
        list->jumpToTop();
        stage.step();
        list->getItem(1)->addChild(thing);
        thing->setPosition(place);
        return [list] { return list->getInnerContainer()->getPosition(); };
    }
    std::function<Vec2()> fill(TableView* table, const RefPtr<Node>& thing)
    {
        if (!table->getParent()) stage.scene()->addChild(table);
        table->cellAtIndex(8)->addChild(thing);
        thing->setPosition(place);
        return [table] { return table->getContentOffset(); };
    }
    /// Puts a thing into something, does that with a finger, and answers what it heard, without moves.
    std::string hear(const Place& where, const Thing& thing, const std::function<void()>& act)
    {
        stage.scene()->removeAllChildren();
        book = nullptr;
        const RefPtr made = thing.make(*this);   // a list takes a frame before it has rows
        scrolled = where.make(*this, made);
        stage.steps(2);
        const Vec2 start = scrolled();
        heard.clear();
        act();
        way = scrolled() - start;
        std::erase_if(heard, [](char letter) { return letter == 'b' || letter == 'm'; });
        return heard;
    }
    void go(std::initializer_list<Vec2> ways)
    {
        for (const Vec2& way : ways) {
            stage.step();
            stage.touchMoved(place.x + way.x, place.y + way.y);
            last = place + way;
        }
    }
    void lift() { stage.touchEnded(last.x, last.y); }
    /// Leaves a list on its way, by a short one beside the thing.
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

    std::function<Vec2()> scrolled;
    Vec2 way, last = place;

    Node* thing = nullptr;
    int turned = 0;
    ui::PageView* book = nullptr;
    std::string heard;   // began, moved, ended, cancelled; R for a row
};

}

/// What games have built on who gets which finger.
TEST_F(FingerTest, GamesKeepTheirFingers)
{
    using Type = ui::Widget::TouchEventType;
    const auto drag = [this] { go({{5, 5}, {15, 15}, {25, 25}, {35, 35}, {45, 45}}); };
    const auto press = [this] {
        last = place;
        stage.touchBegan(place.x, place.y);
    };
    const auto makeMap = [this] {
        auto* map = put(ScrollView::create({200, 200}), 0, 0);
        map->setContentSize({600, 600});
        return map;
    };
    const auto listen = [this](Node* node) {   // to each finger, beside all others
        auto* listener = EventListenerTouchOneByOne::create();
        listener->onTouchBegan = [this](Touch*, Event*) { return heard += 'B', true; };
        listener->onTouchEnded = [this](Touch*, Event*) { heard += 'E'; };
        node->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, node);
        return listener;
    };
    const auto moveToTop = [this](Node* card) {
        const RefPtr keep(card);
        card->removeFromParentAndCleanup(false);
        stage.scene()->addChild(card);
    };
    /// Tells what it hears, and follows the finger once that has gone so far.
    const auto liftAfter = [&](float distance, ui::Widget* card, bool leaves) {
        card->addTouchEventListener([=, this](Ref*, Type type) {
            heard += "bmec"[int(type)];
            const Vec2 finger = card->getTouchMovePos();
            if (type != Type::MOVED || finger.distance(card->getTouchStartPos()) < distance) return;
            if (leaves && card->getParent() != stage.scene()) moveToTop(card);
            card->setPosition(card->getParent()->convertToNodeSpace(finger));
        });
    };
    const auto fillTable = [this] {
        auto* table = makeTable();
        fill(table, Node::create());
        return table;
    };

    const std::tuple<const char*, std::string, std::function<void()>> rows[]{
        {"hay that a cow has eaten is removed in the hand", "bmmmmm",
            [&] {
                const RefPtr hay = makePiece(stage.scene(), true);
                press();
                drag();
                hay->removeFromParent();
                lift();
                stage.step();
                EXPECT_FALSE(hay->isHighlighted());
            }},
        {"a level ends while a bow is held", "b",
            [&] {
                makePiece(stage.scene(), false);
                press();
                stage.director()->replaceScene(Scene::create());
                stage.step();
                lift();
                stage.step();
            }},
        {"a card comes to another parent a little later", "bmmmmmmmmmme",
            [&] {
                const RefPtr card = makePiece(put(Node::create(), 0, 0), true);
                press();
                drag();
                card->removeFromParentAndCleanup(false);
                stage.steps(12);
                stage.scene()->addChild(card);
                drag();
                lift();
            }},
        {"a card is lifted out of a list", "bmmmmme",
            [&] {
                auto* list = makeList();
                fill(list, Node::create());
                liftAfter(12, makePiece(list->getItem(1), false), true);
                press();
                drag();
                lift();
            }},
        {"a card in a cc.ScrollView is lifted after a while", "bmmmmme",
            [&] {
                liftAfter(30, makePiece(makeMap(), false), true);
                press();
                drag();
                lift();
                EXPECT_EQ(last, thing->getPosition());
            }},
        {"a card in a cc.ScrollView is dragged after a while", "bmmmmme",
            [&] {
                auto* map = makeMap();
                liftAfter(30, makePiece(map, false), false);
                press();
                drag();
                const Vec2 offset = map->getContentOffset();
                go({{60, 60}});
                heard.pop_back();
                EXPECT_EQ(offset, map->getContentOffset());
                lift();
            }},
        {"a tower is dragged out of a tray in a cc.ScrollView", "bmmmmmc",
            [&] {
                auto* icon = makePiece(makeMap(), false);
                auto* tower = put(Node::create(), 0, 0);
                icon->addTouchEventListener([=, this](Ref*, Type type) {
                    heard += "bmec"[int(type)];
                    tower->setPosition(icon->getTouchMovePos());
                });
                press();
                drag();
                EXPECT_FALSE(icon->isHighlighted());
                lift();
                EXPECT_EQ(last, tower->getPosition());
            }},
        {"a panel around a cc.ScrollView snaps its pages when the finger leaves", "bmmmmme",
            [&] {
                auto* panel = makePiece(stage.scene(), false);
                panel->setSize({200, 200});
                auto* view = ScrollView::create({200, 200});
                view->setContentSize({600, 600});
                panel->addChild(view);
                press();
                drag();
                lift();
                EXPECT_NE(Vec2::ZERO, view->getContentOffset());
            }},
        {"a level in a cc.ScrollView turns the page at the end", "BEBE",
            [&] {
                for (const bool animated : {false, true}) {
                    auto* map = makeMap();
                    auto* level = Node::create();
                    map->addChild(level);
                    listen(level)->onTouchEnded = [=, this](Touch*, Event*) {
                        heard += 'E';
                        map->setContentOffset({-200, -200}, animated);
                    };
                    press();
                    go({{-20, 0}, {-40, 0}, {-60, 0}});
                    lift();
                    stage.steps(60);
                    EXPECT_EQ(Vec2(-200, -200), map->getContentOffset());
                    map->removeFromParent();
                }
            }},
        {"a house is tapped on a map that glides", "be",
            [&] {
                auto* map = makeMap();
                map->setContentOffset({-200, -200});
                fling();
                const Vec2 before = map->getContentOffset();
                stage.step();
                EXPECT_NE(before, map->getContentOffset());
                makePiece(map, false);
                thing->setPosition(place - map->getContentOffset());
                press();
                lift();
            }},
        {"a dialog is swiped in a view that has nothing to scroll", "bmme",
            [&] {
                auto* view = put(ScrollView::create({200, 200}), 0, 0);
                view->setContentSize({200, 200});
                makePiece(view, false);
                press();
                go({{20, 0}, {40, 0}});
                lift();
                EXPECT_EQ(Vec2::ZERO, view->getContentOffset());
            }},
        {"a map is pinched", "",
            [&] {
                auto* map = makeMap();
                map->setContentOffset({-200, -200});
                for (const int finger : {0, 1}) stage.touchBegan(80 + 40 * finger, 100, finger);
                for (int way = 10; way <= 50; way += 10) {
                    stage.step();
                    stage.touchMoved(80 - way, 100, 0);
                    stage.touchMoved(120 + way, 100, 1);
                }
                for (const int finger : {0, 1}) stage.touchEnded(30 + 140 * finger, 100, finger);
                stage.steps(30);
                EXPECT_EQ(Vec2(-200, -200), map->getContentOffset());
            }},
        {"the listener of a map keeps the finger for itself once it drags", "BbmmEc",
            [&] {
                makePiece(stage.scene(), false);
                auto* map = listen(put(Node::create(), 0, 0));
                map->onTouchMoved = [=](Touch* touch, Event*) {
                    map->setSwallowTouches(touch->getLocation().x > place.x + 20);
                };
                press();
                drag();
                lift();
                stage.step();
            }},
        {"a seed leaves its tray, and the field moves it", "Bmme",
            [&] {
                auto* seed = put(Node::create(), 0, 0);
                auto* listener = listen(seed);
                listener->setSwallowTouches(true);
                listener->onTouchBegan = [=, this](Touch*, Event*) {
                    seed->removeFromParent();
                    return heard += 'B', true;
                };
                auto* field = EventListenerTouchAllAtOnce::create();
                field->onTouchesBegan = [this](Touches, Event*) { heard += 'b'; };
                field->onTouchesMoved = [this](Touches, Event*) { heard += 'm'; };
                field->onTouchesEnded = [this](Touches, Event*) { heard += 'e'; };
                seed->getEventDispatcher()->addEventListenerWithSceneGraphPriority(field, stage.scene());
                press();
                go({{10, 0}, {20, 0}});
                lift();
            }},
        {"a row of a table is updated as it is pressed", "lRu",
            [&] {
                auto* table = fillTable();
                table->onCell = [this](TableView* table, TableViewCell* cell, TableView::CellEvent event) {
                    heard += "Rlu."[int(event)];
                    if (event == TableView::CellEvent::HIGHLIGHT) table->updateCellAtIndex(cell->getIdx());
                };
                press();
                lift();
                std::erase(heard, '.');
                std::ranges::sort(heard, {}, [](char letter) { return std::string("lRu").find(letter); });
            }},
        {"a game asks whether a finger has swiped over a cc.ScrollView that stands still", "B",
            [&] {
                auto* view = put(ScrollView::create({200, 200}), 0, 0);
                view->setContentSize({200, 200});
                view->setBounceable(false);
                auto* level = Node::create();
                view->addChild(level);
                listen(level)->onTouchEnded = [=, this](Touch*, Event*) { heard += view->isTouchMoved() ? "" : "E"; };
                press();
                drag();
                lift();
            }},
        {"a row is dragged a little way out of a list", "bmc",
            [&] {
                auto* list = makeList();
                fill(list, Node::create());
                makePiece(list->getItem(1), false);
                press();
                go({{12, 0}});
                lift();
            }},
        {"a double tap on \"Back\" in one slow frame", "e",
            [&] {
                stage.director()->pushScene(Scene::create());
                stage.step();
                auto* back = makePiece(stage.scene(), false);
                back->addTouchEventListener([this](Ref*, Type type) {
                    if (type != Type::ENDED) return;
                    heard += 'e';
                    stage.director()->popScene();
                });
                for (int i = 0; i < 2; ++i) stage.tap(place.x, place.y);
                stage.step();
            }},
    };
    for (const auto& [name, expected, play] : rows) {
        SCOPED_TRACE(name);
        play();
        EXPECT_EQ(expected, takeHeard());
        stage.scene()->removeAllChildren();
        stage.scene()->getEventDispatcher()->removeEventListenersForTarget(stage.scene());
        stage.steps(2);
    }
}

/// A listener that hears first may close a menu at any tap: what was tapped in it sells all the same.
TEST_F(FingerTest, WhatIsHiddenAsTheFingerLeavesIsTapped)
{
    for (const auto& made : things) {
        SCOPED_TRACE(made.name);
        EXPECT_EQ("e", hear(dialog, made, [&] {
            auto* closer = EventListenerTouchOneByOne::create();
            closer->onTouchBegan = [](Touch*, Event*) { return true; };
            closer->onTouchEnded = [this](Touch*, Event*) { thing->getParent()->setVisible(false); };
            stage.scene()->getEventDispatcher()->addEventListenerWithFixedPriority(closer, -1);
            stage.touchBegan(place.x, place.y);
            stage.touchEnded(place.x, place.y);
            closer->stopListening();
        }));
    }
}

TEST_F(FingerTest, ATapIsOneWhereAFingerTrembles)
{
    for (const auto& where : places) {
        for (const auto& thing : things) {
            SCOPED_TRACE(std::string(thing.name) + " in " + where.name);
            EXPECT_EQ("e", hear(where, thing, [&] {
                turned = 0;
                stage.touchBegan(place.x, place.y);
                go({{3, 2}, {-6, 0}, {0, 6}, {4, -4}});
                lift();
                stage.steps(3);
            }));
            EXPECT_EQ(Vec2::ZERO, way);
            EXPECT_EQ(0, turned) << "a tap is no turn of the page";
        }
    }
}

TEST_F(FingerTest, WhatScrollsTapsNothing)
{
    for (const auto& where : places) {
        for (const auto& thing : things) {
            SCOPED_TRACE(std::string(thing.name) + " in " + where.name);
            const bool isSilent = std::string(thing.name) == "cc.Menu";
            const auto drag = [&] {
                stage.touchBegan(place.x, place.y);
                for (int i = 1; i <= 6; ++i) go({where.way * (i / 6.0f)});
                lift();
            };
            EXPECT_EQ(isSilent ? "" : "c", hear(where, thing, drag));
            EXPECT_GE(way.dot(where.way), 40 * 60) << "it has scrolled";

            for (const bool hasMoved : {true, false}) {   // a flick, on a slow machine
                EXPECT_EQ(isSilent ? "" : "c", hear(where, thing, [&] {
                    stage.touchBegan(place.x, place.y);
                    if (hasMoved) go({where.way});
                    stage.touchEnded(place.x + where.way.x, place.y + where.way.y);
                    stage.steps(where.way.x == 0 || !book ? 3 : 0);
                }));
                EXPECT_GE(way.dot(where.way), 40 * 60);
            }
        }
    }
}

TEST_F(FingerTest, WhatStopsAListDoesNothingElse)
{
    auto all = things;
    all.insert(all.end(), followers.begin(), followers.end());
    for (const auto& where : places) {
        if (where.way.x != 0) continue;   // a page goes on to its place
        for (const auto& thing : all) {
            SCOPED_TRACE(std::string(thing.name) + " in " + where.name);
            EXPECT_EQ("", hear(where, thing, [&] {
                const Vec2 start = scrolled();
                fling();
                const Vec2 stopped = scrolled();
                const float y = place.y + stopped.y - start.y;   // where the thing has gone
                stage.touchBegan(place.x, y);
                stage.steps(5);
                EXPECT_EQ(stopped, scrolled());
                for (const float way : {20, 40}) {
                    stage.touchMoved(place.x, y + way);
                    stage.step();
                }
                EXPECT_GT(scrolled().y, stopped.y + 15) << "the list goes on with the finger";
                stage.touchEnded(place.x, y + 40);
            }));
        }
    }
}

TEST_F(FingerTest, AListStaysWhereAFingerThatTremblesHasStoppedIt)
{
    for (const auto& where : places) {
        if (where.way.x != 0) continue;
        SCOPED_TRACE(where.name);
        hear(where, things[0], [&] {
            fling();
            stage.touchBegan(190, 100);
            const Vec2 stopped = scrolled();
            stage.step();
            stage.touchMoved(190, 104);
            stage.touchEnded(190, 104);
            stage.steps(30);
            EXPECT_EQ(stopped, scrolled());
        });
    }
}

TEST_F(FingerTest, WhatStopsAListMayTurnThePage)
{
    for (const auto& where : places) {
        SCOPED_TRACE(where.name);
        hear(where, things[0], [&] {
            if (!book || where.way.x != 0) return;
            fling();
            stage.touchBegan(150, 100);
            for (int x = 130; x >= 30; x -= 20) {
                stage.step();
                stage.touchMoved(x, 100);
            }
            EXPECT_LE(pages()().x, -100);
            stage.touchEnded(30, 100);
        });
    }
}

/// A game may load more rows when the player lets go.
TEST_F(FingerTest, AListTellsOfTheFingerThatStopsIt)
{
    auto* list = makeList();
    fill(list, Node::create());
    for (ui::Widget* row : list->getItems()) row->setTouchEnabled(false);
    list->addTouchEventListener([this](Ref*, auto type) { heard += "bmec"[int(type)]; });
    fling();
    EXPECT_EQ("bmmmmme", takeHeard());
    stage.tap(100, 50);
    EXPECT_EQ("be", takeHeard());
    fling();
    takeHeard();
    fling();
    EXPECT_EQ("bmmmmme", takeHeard());
}

TEST_F(FingerTest, WhatIsTakenFromAFingerTapsNothing)
{
    const std::tuple<const char*, std::function<void()>, bool> deeds[]{
        {"in a hidden dialog", [this] { thing->getParent()->setVisible(false); }, true},
        {"removed", [this] { thing->removeFromParent(); }, false},
        {"removed with its dialog", [this] { thing->getParent()->removeFromParent(); }, false},
        {"switched off",
            [this] {
                if (auto* widget = dynamic_cast<ui::Widget*>(thing)) widget->setEnabled(false);
                else if (auto* control = dynamic_cast<Control*>(thing)) control->setEnabled(false);
                else static_cast<MenuItem*>(thing->getChildren().front())->setEnabled(false);
            },
            true},
    };
    for (const auto& thing : things) {
        for (const auto& [name, deed, hearsOfIt] : deeds) {
            SCOPED_TRACE(std::string(thing.name) + " " + name);
            EXPECT_EQ(hearsOfIt && std::string(thing.name) != "cc.Menu" ? "c" : "", hear(dialog, thing, [&] {
                stage.touchBegan(place.x, place.y);
                deed();
                stage.step();
                EXPECT_FALSE(heard.ends_with('c')) << "it is judged when the finger leaves";
                stage.touchEnded(place.x, place.y);
                stage.step();
            }));
        }
    }
}

/// Back on the stage or awake again, a thing goes on with the finger, or hears that it has left.
TEST_F(FingerTest, WhoIsAwayHearsNothingAndDoesNotLookPressed)
{
    const auto isLit = [this] {
        if (auto* widget = dynamic_cast<ui::Widget*>(thing)) return widget->isHighlighted();
        auto* control = dynamic_cast<Control*>(thing);
        return control ? control->isHighlighted() : dynamic_cast<Menu*>(thing)->getPressedItem() != nullptr;
    };
    const std::pair<std::function<void()>, std::function<void()>> absences[]{
        {[this] { thing->pause(); }, [this] { thing->resume(); }},
        {[this] { thing->removeFromParentAndCleanup(false); }, [this] { stage.scene()->addChild(thing); }},
    };
    for (const auto& made : things) {
        for (const auto& [leave, comeBack] : absences) {
            SCOPED_TRACE(made.name);
            for (const bool isInTime : {true, false}) {
                const std::string end = isInTime ? "e" : std::string(made.name) == "cc.Menu" ? "" : "c";
                EXPECT_EQ(end, hear(dialog, made, [&] {
                    const RefPtr keep(thing);
                    stage.touchBegan(place.x, place.y);
                    EXPECT_TRUE(isLit());
                    leave();
                    EXPECT_FALSE(isLit());
                    heard.clear();
                    stage.touchMoved(place.x + 1, place.y);
                    if (!isInTime) stage.touchEnded(place.x, place.y);
                    EXPECT_EQ("", heard);
                    comeBack();
                    stage.step();
                    stage.touchMoved(place.x + 2, place.y);
                    EXPECT_EQ(isInTime, isLit());
                    stage.touchEnded(place.x, place.y);
                }));
            }
        }
    }
}

/// What blinks is there all the same, but not what a tap has hidden.
TEST_F(FingerTest, AFingerTapsWhatOnlyHidesItself)
{
    for (const auto& made : things) {
        SCOPED_TRACE(made.name);
        const auto hide = [this] {
            auto* menu = dynamic_cast<Menu*>(thing);
            (menu ? menu->getChildren().front() : thing)->setVisible(false);
        };
        const auto press = [&](const std::function<void()>& act) {
            return hear(dialog, made, [&] {
                stage.touchBegan(place.x, place.y);
                act();
                stage.step();
                stage.touchEnded(place.x, place.y);
            });
        };
        EXPECT_EQ("e", press(hide));
        const std::string heard = press([&] {
            auto* close = put(ui::Button::create("r", "", "", frame), 20, 20);
            close->addTouchEventListener([&](Ref*, ui::Widget::TouchEventType type) {
                if (type == ui::Widget::TouchEventType::ENDED) hide();
            });
            stage.step();
            stage.touchBegan(20, 20, 1);
            stage.touchEnded(20, 20, 1);
            EXPECT_FALSE(thing->isVisible() && thing->getChildren().front()->isVisible());
        });
        EXPECT_TRUE(heard == "c" || heard.empty()) << heard;
    }
}

TEST_F(FingerTest, WhoDragsAPieceDropsItWhereTheFingerLeaves)
{
    const std::pair<const char*, std::function<void()>> deeds[]{
        {"left alone", [] {}},
        {"hidden for its ghost", [this] { thing->setVisible(false); }},
        {"on a panel that is switched off",
            [this] { static_cast<ui::Widget*>(thing->getParent())->setEnabled(false); }},
        {"carried out of a shop that slides away",
            [this] {
                thing->getParent()->setPosition(-100, 0);
                thing->getParent()->setVisible(false);
            }},
        {"lifted in front of all",
            [this] {
                const RefPtr keep(thing);
                thing->removeFromParentAndCleanup(false);
                stage.scene()->addChild(thing);
            }},
        {"hidden by a tap of another finger",
            [this] {
                auto* hide = put(ui::Button::create("r", "", "", frame), 20, 150);
                hide->addTouchEventListener([this](Ref*, ui::Widget::TouchEventType type) {
                    if (type == ui::Widget::TouchEventType::ENDED) thing->setVisible(false);
                });
                stage.touchBegan(20, 150, 1);
                stage.touchEnded(20, 150, 1);
            }},
    };
    for (const auto& [isOnMap, moment] : {std::pair(false, 10), {true, 10}, {true, 0}, {true, 40}}) {
        for (const auto& [name, deed] : deeds) {
            SCOPED_TRACE(std::string(name) + (isOnMap ? " on a map" : "") + " at " + std::to_string(moment));
            auto* map = put(ScrollView::create({200, 200}), 0, 0);
            map->setContentSize({600, 600});
            auto* panel = ui::Layout::create();
            (isOnMap ? static_cast<Node*>(map) : stage.scene())->addChild(panel);
            makePiece(panel, true);
            stage.touchBegan(place.x, place.y);
            for (const int way : {0, 10, 20, 30, 40}) {
                go({Vec2(way, way)});
                if (way == moment) deed();
            }
            lift();
            EXPECT_EQ("bmmmmme", takeHeard());
            EXPECT_EQ(Vec2::ZERO, map->getContentOffset());
            stage.scene()->removeAllChildren();
        }
    }
}

TEST_F(FingerTest, APieceStaysWhereItHasSnappedIn)
{
    auto* piece = makePiece(stage.scene(), true);
    stage.touchBegan(place.x, place.y);
    go({{10, 10}});
    piece->setTouchEnabled(false);
    const Vec2 hole = piece->getPosition();
    go({{20, 20}});
    lift();
    EXPECT_EQ("bm", takeHeard());
    EXPECT_EQ(hole, piece->getPosition());
    EXPECT_FALSE(piece->isHighlighted());
}

TEST_F(FingerTest, APieceThatRemovesItselfLooksPressedNoLonger)
{
    const RefPtr piece = makePiece(stage.scene(), false);
    piece->addTouchEventListener([&](Ref*, ui::Widget::TouchEventType type) {
        if (type == ui::Widget::TouchEventType::MOVED) piece->removeFromParent();
    });
    stage.touchBegan(place.x, place.y);
    EXPECT_TRUE(piece->isHighlighted());
    stage.touchMoved(place.x + 1, place.y);
    EXPECT_FALSE(piece->isHighlighted());
}

TEST_F(FingerTest, ARowMayBeSwipedAcrossWhatScrolls)
{
    auto* view = put(ScrollView::create({200, 200}), 0, 0);
    view->setContentSize({200, 600});
    view->setDirection(ScrollView::Direction::VERTICAL);
    makePiece(view, false);
    stage.touchBegan(place.x, place.y);
    for (int i = 1; i <= 7; ++i) go({{10.0f * i, 2.0f * i}});
    EXPECT_EQ("bmmmmmmm", takeHeard());
    EXPECT_EQ(Vec2::ZERO, view->getContentOffset());
}

/// Editors write lists without touches of their own.
TEST_F(FingerTest, AListFollowsTheFingersOnItsButtonsUnlessAScriptHasSwitchedItOff)
{
    for (const bool isSwitchedOff : {false, true}) {
        auto* list = makeList();
        list->ui::Widget::setTouchEnabled(false);
        if (isSwitchedOff) list->setTouchEnabled(false);
        const auto scrolled = fill(list, things[0].make(*this));
        const Vec2 start = scrolled();
        stage.touchBegan(place.x, place.y);
        go({{0, 20}, {0, 40}, {0, 60}});
        EXPECT_EQ(Vec2(0, isSwitchedOff ? 0 : 60), scrolled() - start);
        lift();
        stage.scene()->removeAllChildren();
    }
}

TEST_F(FingerTest, AButtonMaySwitchItselfOffBeforeItSells)
{
    const std::function<void(ui::Button*)> deeds[]{[](auto* self) { self->setEnabled(false); },
        [](auto* self) { self->setVisible(false); }, [](auto* self) { self->getWidgetParent()->setEnabled(false); }};
    for (auto& deed : deeds) {
        auto* panel = put(ui::Layout::create(), 0, 0);
        auto* button = ui::Button::create("r", "", "", frame);
        button->setPosition(place);
        panel->addChild(button);
        int sold = 0;
        button->addTouchEventListener([&](Ref*, ui::Widget::TouchEventType type) {
            if (type == ui::Widget::TouchEventType::BEGAN) deed(button);
            sold += type == ui::Widget::TouchEventType::ENDED;
        });
        stage.touchBegan(place.x, place.y, 0);
        stage.touchBegan(place.x, place.y, 1);
        stage.step();
        stage.touchMoved(place.x + 1, place.y, 0);
        stage.touchEnded(place.x + 1, place.y, 0);
        stage.touchEnded(place.x, place.y, 1);
        EXPECT_EQ(1, sold);
        panel->removeFromParent();
    }
}

TEST_F(FingerTest, AHandlerMayTakeAwayTheOtherFingersOfItsWidget)
{
    const std::pair<const char*, std::function<void(ui::Widget*)>> deeds[]{
        {"cancels all", [this](auto*) { stage.director()->getOpenGLView()->cancelAllTouches(); }},
        {"removes it", [](auto* self) { self->removeFromParent(); }},
    };
    for (const auto& [name, deed] : deeds) {
        for (const int first : {0, 1}) {
            SCOPED_TRACE(std::string(name) + ", finger " + std::to_string(first));
            const RefPtr box = static_cast<ui::CheckBox*>(things[2].make(*this));
            onPage(Node::create());
            const RefPtr page = book;
            for (ui::Widget* widget : {static_cast<ui::Widget*>(box), static_cast<ui::Widget*>(page)}) {
                stage.scene()->removeAllChildren();
                put(widget, widget == box ? 100 : 0, widget == box ? 50 : 0);
                widget->addTouchEventListener([&, widget](Ref*, ui::Widget::TouchEventType type) {
                    if (type == ui::Widget::TouchEventType::ENDED) deed(widget);
                });
                stage.step();
                for (const int finger : {0, 1}) stage.touchBegan(100, 50, finger);
                for (const int finger : {0, 1}) stage.touchMoved(widget == box ? 101 : 60, 50, finger);
                stage.touchEnded(widget == box ? 101 : 60, 50, first);
                stage.step();
                if (!widget->getParent()) stage.scene()->addChild(widget);
                stage.touchEnded(widget == box ? 101 : 60, 50, 1 - first);
                stage.steps(30);
                EXPECT_FALSE(widget->isHighlighted());
            }
            EXPECT_EQ(Vec2::ZERO, page->getPage(0)->getPosition());
            stage.scene()->removeAllChildren();
        }
    }
}

TEST_F(FingerTest, AListKeepsTheSpeedOfTheLastMoments)
{
    for (const auto& where : places) {
        if (where.way.x != 0) continue;
        SCOPED_TRACE(where.name);
        const auto swing = [&](std::initializer_list<float> steps, int rest) {
            float slid = 0;
            hear(where, things[0], [&] {
                stage.touchBegan(190, 10);
                float y = 10;
                for (const float step : steps) {
                    stage.step();
                    stage.touchMoved(190, y += step);
                }
                stage.steps(rest);
                const float before = scrolled().y;
                stage.touchEnded(190, y);
                stage.steps(90);
                slid = scrolled().y - before;
            });
            return slid;
        };
        EXPECT_NEAR(0, swing({10, 10, 10, 10, 10, 10}, 18), 1) << "the finger has rested";
        const float even = swing({10, 10, 10, 10, 10, 10}, 0);
        EXPECT_GT(even, 100);
        EXPECT_NEAR(even, swing({10, 10, 10, 10, 10, 10}, 3), 1) << "it leaves a little later";
        EXPECT_GT(swing({10, 10, 10, 10, 10, 1}, 0), even / 4) << "a tiny last step";
        EXPECT_GT(swing({1, 1, 1, 10, 10, 10, 10}, 0), even / 2) << "a slow begin";
    }
}

TEST_F(FingerTest, AListGlidesAlikeWhateverTheFingerCameDownOn)
{
    for (const auto& where : places) {
        if (where.way.x != 0) continue;
        const auto flick = [&](const Thing& thing) {
            hear(where, thing, [&] {
                stage.touchBegan(place.x, place.y);
                go({where.way});
                lift();
                stage.steps(90);
            });
            return way.y;
        };
        const float glide = flick(things[0]);
        EXPECT_GT(glide, 2 * where.way.y) << where.name;
        for (const auto& thing : things) EXPECT_NEAR(glide, flick(thing), 1) << thing.name << " in " << where.name;
    }
}

TEST_F(FingerTest, ThumbsThatScrollInTurnTapNothing)
{
    for (const auto& where : places) {
        if (where.way.x != 0) continue;
        for (const auto& thing : things) {
            SCOPED_TRACE(std::string(thing.name) + " in " + where.name);
            const std::string heard = hear(where, thing, [&] {
                stage.touchBegan(190, 5, 1);
                for (int y = 10; y <= 25; y += 5) {
                    stage.step();
                    stage.touchMoved(190, y, 1);
                }
                const Vec2 before = scrolled();
                stage.touchBegan(place.x, place.y + 15);   // where the thing has gone, before the first one leaves
                stage.touchEnded(190, 25, 1);
                for (int y = 20; y <= 35; y += 5) go({{0, float(y)}});
                EXPECT_GT(scrolled().y, before.y + 10);
                lift();
            });
            EXPECT_TRUE(heard == "c" || heard.empty()) << heard;
        }
    }
}

TEST_F(FingerTest, AFingerThatRestsIsInNobodysWay)
{
    for (const auto& thing : things) {
        const auto& where = places[2];
        SCOPED_TRACE(std::string(thing.name) + " in " + where.name);
        EXPECT_EQ("eR", hear(where, thing, [&] {
            stage.touchBegan(190, 150, 1);   // on a row
            stage.touchBegan(place.x, place.y);
            stage.step();
            stage.touchEnded(place.x, place.y);
            EXPECT_EQ(std::string::npos, heard.find('R'));
            stage.touchEnded(190, 150, 1);
        }));
        hear(where, thing, [&] {
            stage.touchBegan(place.x, place.y);
            stage.touchBegan(190, 10, 1);
            for (int y = 20; y <= 60; y += 10) {
                stage.step();
                stage.touchMoved(190, y, 1);
            }
            stage.touchEnded(190, 60, 1);
            stage.touchEnded(place.x, place.y);
        });
        EXPECT_EQ(40, way.y) << "the other one scrolls";
    }
}

TEST_F(FingerTest, AFingerTapsNothingThatAnotherOneHasScrolledAway)
{
    for (const auto& where : places) {
        if (where.way.x != 0) continue;
        for (const auto& thing : things) {
            SCOPED_TRACE(std::string(thing.name) + " in " + where.name);
            const std::string heard = hear(where, thing, [&] {
                stage.touchBegan(place.x, place.y, 1);
                stage.touchBegan(190, 5);
                for (int y = 15; y <= 65; y += 10) {
                    stage.step();
                    stage.touchMoved(190, y);
                }
                stage.touchEnded(190, 65);
                const Vec2 before = scrolled();
                for (int y = 60; y <= 110; y += 10) {
                    stage.step();
                    stage.touchMoved(place.x, y, 1);
                }
                EXPECT_GE(scrolled().y, before.y + 40) << "it scrolls in its turn";
                stage.touchMoved(place.x, place.y + 60, 1);   // where the thing is now
                stage.touchEnded(place.x, place.y + 60, 1);
            });
            EXPECT_TRUE(heard == "c" || heard.empty()) << heard;
            EXPECT_EQ(heard, hear(where, thing, [&] {
                stage.touchBegan(place.x, place.y, 1);
                stage.touchBegan(190, 5);
                for (int y = 15; y <= 35; y += 10) stage.touchMoved(190, y);
                stage.touchEnded(place.x, place.y, 1);
                stage.touchEnded(190, 35);
            }));
        }
    }
}

TEST_F(FingerTest, ATableFollowsTheFingerThatSetsOff)
{
    const auto table = makeTable();
    const auto scrolled = fill(table, Node::create());
    const auto go = [&](int finger, float x) {   // in steps, since the first one only frees it
        for (int y = 20; y <= 60; y += 10) {
            stage.step();
            stage.touchMoved(x, y, finger);
        }
    };
    const std::pair<const char*, std::function<void()>> deeds[]{
        {"beside one that rests", [&] { go(1, 150); }},
        {"the first of two", [&] { go(0, 50); }},
        {"the one that is left",
            [&] {
                stage.touchEnded(50, 10, 0);
                go(1, 150);
            }},
        {"one that came down while another scrolled",
            [&] {
                stage.touchEnded(150, 10, 1);
                go(0, 50);
                stage.touchBegan(150, 10, 1);
                table->setContentOffset({0, -500});
                stage.touchEnded(50, 60, 0);
                go(1, 150);
            }},
    };
    for (const auto& [name, deed] : deeds) {
        SCOPED_TRACE(name);
        table->setContentOffset({0, -500});
        stage.touchBegan(50, 10, 0);
        stage.touchBegan(150, 10, 1);
        deed();
        EXPECT_EQ(-460, scrolled().y);
        stage.touchEnded(50, 60, 0);
        stage.touchEnded(150, 60, 1);
        stage.steps(60);
    }
    EXPECT_EQ("", heard);
}

TEST_F(FingerTest, ATableThatIsClosedByWhatItTakesAFingerFromScrollsWhenItIsBack)
{
    const RefPtr table = makeTable();
    auto* button = ui::Button::create("r", "", "", frame);
    fill(table, button);
    button->addTouchEventListener([&](Ref*, ui::Widget::TouchEventType type) {
        if (type == ui::Widget::TouchEventType::CANCELED) table->removeFromParent();
    });
    const auto drag = [&](float x) {
        stage.touchBegan(x, 50);
        for (int y = 60; y <= 90; y += 10) stage.touchMoved(x, y);
        stage.touchEnded(x, 90);
    };
    drag(place.x);
    EXPECT_FALSE(table->getParent());
    stage.scene()->addChild(table);
    stage.step();
    const Vec2 before = table->getContentOffset();
    drag(190);   // beside the button
    EXPECT_EQ(before + Vec2(0, 30), table->getContentOffset());
}

TEST_F(FingerTest, AFingerOnAnInnerListStopsTheOuterOne)
{
    const auto glide = [this](Node* inner, Vec2 from, const std::function<Vec2()>& offset) {
        stage.steps(2);
        stage.touchBegan(from.x, from.y);
        for (int i = 1; i <= 6; ++i) {
            stage.step();
            stage.touchMoved(from.x, from.y + i * 5);
        }
        stage.touchEnded(from.x, from.y + 30);
        stage.steps(3);
        const Vec2 before = offset();
        stage.step();
        EXPECT_NE(before, offset());
        const Vec2 middle = inner->convertToWorldSpace({50, 25});
        stage.touchBegan(middle.x, middle.y);
        const Vec2 stopped = offset();
        stage.steps(5);
        EXPECT_EQ(stopped, offset());
        stage.touchEnded(middle.x, middle.y);
        stage.scene()->removeAllChildren();
        EXPECT_EQ("", takeHeard());
    };
    for (const bool isOuterTable : {false, true}) {
        for (const bool isInnerTable : {false, true}) {
            SCOPED_TRACE(std::string(isInnerTable ? "table" : "list") + " in a " + (isOuterTable ? "table" : "list"));
            ui::ListView* list = isInnerTable ? nullptr : makeList();
            TableView* table = isInnerTable ? makeTable() : nullptr;
            if (list) list->setSize({100, 50});
            else table->setViewSize({100, 50});
            Node* inner = list ? static_cast<Node*>(list) : table;
            const auto offset = isOuterTable ? fill(makeTable(), inner) : fill(makeList(), inner);
            glide(inner, {190, 10}, offset);
        }
    }
}

TEST_F(FingerTest, WhatFollowsAFingerKeepsItInAListThatRests)
{
    for (const auto& where : places) {
        for (const auto& thing : followers) {
            SCOPED_TRACE(std::string(thing.name) + " in " + where.name);
            EXPECT_NE("", hear(where, thing, [&] {
                stage.touchBegan(place.x, place.y);
                for (int i = 1; i <= 6; ++i) go({where.way * (i / 6.0f)});
                stage.touchMoved(place.x, place.y);
                stage.touchEnded(place.x, place.y);
            }));
            EXPECT_EQ(Vec2::ZERO, way);
        }
    }
}

TEST_F(FingerTest, AListenerOfAScriptStopsAListAndKeepsTheFinger)
{
    for (const auto& where : places) {
        if (where.way.x != 0) continue;
        SCOPED_TRACE(where.name);
        const Thing card{"", [this](FingerTest&) {
                             auto* card = Node::create();
                             auto* listener = EventListenerTouchOneByOne::create();
                             listener->setSwallowTouches(true);
                             listener->onTouchBegan = [](Touch* touch, Event*) { return touch->getLocation().x < 180; };
                             listener->onTouchEnded = [this](Touch*, Event*) { heard += 'e'; };
                             listener->onTouchCancelled = [this](Touch*, Event*) { heard += 'c'; };
                             card->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, card);
                             return card;
                         }};
        EXPECT_EQ("e", hear(where, card, [&] {
            fling();
            heard.clear();
            stage.touchBegan(place.x, place.y);
            const Vec2 stopped = scrolled();
            go({{0, 20}, {0, 40}, {0, 60}});
            EXPECT_EQ(stopped, scrolled());
            lift();
        }));
    }
}
