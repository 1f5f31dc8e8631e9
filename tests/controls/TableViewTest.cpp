#include "engine/controls/TableView.h"

#include "engine/base/Scheduler.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <numeric>

using namespace cc;
using namespace cc::extension;
using enum TableView::VerticalFillOrder;
using enum TableView::CellEvent;

namespace {

/// A source with one number in each row.
class Numbers : public TableSource {
public:
    std::vector<int> data;
    float height = 40;
    int asked = 0;
    std::function<void(std::ptrdiff_t)> onMake;

    explicit Numbers(int count) : data(count) { std::iota(data.begin(), data.end(), 0); }
    std::ptrdiff_t countRows(TableView&) override { return data.size(); }
    std::function<Size(std::ptrdiff_t)> getSizes(TableView&) override
    {
        return [this](std::ptrdiff_t) { return Size(height, height); };
    }
    TableViewCell* makeCell(TableView& table, std::ptrdiff_t index) override
    {
        ++asked;
        if (onMake) onMake(index);
        auto* cell = table.dequeueCell();
        if (!cell) cell = TableViewCell::create();
        cell->setTag(index < std::ssize(data) ? data[index] : -1);
        return cell;
    }
};

class TableViewTest : public testing::Test {
protected:
    TableView* makeTable(int count, TableView::VerticalFillOrder order = TOP_DOWN)
    {
        source = std::make_shared<Numbers>(count);
        auto* table = TableView::create(source, {200, 200});
        table->setVerticalFillOrder(order);
        table->onCell = [this](TableView*, TableViewCell* cell, TableView::CellEvent event) {
            constexpr const char* names[]{"touched", "highlight", "unhighlight", "recycle"};
            if (event != WILL_RECYCLE)
                events += std::string(names[int(event)]) + " " + std::to_string(cell->getTag()) + ", ";
        };
        stage.scene()->addChild(table);
        return table;
    }
    /// The visible numbers, from top to bottom. Each row has 40 points.
    std::vector<int> seen(TableView* table)
    {
        std::vector<int> numbers;
        for (float y = 190; y > 0; y -= 40) {
            int number = -1;
            for (Node* cell : table->getContainer()->getChildren()) {
                const float bottom = cell->convertToWorldSpace(Vec2::ZERO).y;
                if (bottom <= y && y < bottom + source->height) number = number == -1 ? cell->getTag() : -2;
            }
            numbers.push_back(number);
        }
        return numbers;
    }
    std::string takeEvents() { return std::exchange(events, {}); }

    std::string events;
    std::shared_ptr<Numbers> source;
    test::Stage stage{480, 320};
};

using Seen = std::vector<int>;

}

TEST_F(TableViewTest, StartsAtTheTopInBothOrders)
{
    auto* table = makeTable(10, BOTTOM_UP);
    EXPECT_EQ(Vec2(0, -200), table->getContentOffset());
    EXPECT_EQ((Seen{9, 8, 7, 6, 5}), seen(table));
    table->setVerticalFillOrder(TOP_DOWN);
    EXPECT_EQ((Seen{0, 1, 2, 3, 4}), seen(table));
    EXPECT_EQ(nullptr, table->cellAtIndex(9));
    EXPECT_EQ(2, table->cellAtIndex(2)->getIdx());
}

TEST_F(TableViewTest, ReportsScrollingBeforeAndAfterAReloadCreatesCells)
{
    auto* table = makeTable(10);
    table->onScroll = [&](ScrollView*) { events += table->cellAtIndex(0) ? "with " : "without "; };
    table->reloadData();
    EXPECT_EQ("without with ", takeEvents());
}

TEST_F(TableViewTest, AlignsColumnsToTheLowerOrUpperEdge)
{
    for (auto [order, bottom] : {std::pair(BOTTOM_UP, 0), {TOP_DOWN, 160}}) {
        auto* table = makeTable(10, order);
        table->setDirection(ScrollView::Direction::HORIZONTAL);
        table->reloadData();
        EXPECT_EQ(Size(400, 200), table->getContentSize());
        EXPECT_EQ(Vec2(80, bottom), table->cellAtIndex(2)->getPosition());
        stage.tap(100, 100);
        EXPECT_EQ("highlight 2, unhighlight 2, touched 2, ", takeEvents());
        table->removeFromParent();
    }
}

TEST_F(TableViewTest, RequestsOnlyVisibleRows)
{
    auto* table = makeTable(1000000);
    source->asked = 0;
    const Vec2 start = table->getContentOffset();
    for (int i = 1; i <= 100; ++i) table->setContentOffset(start + Vec2(0, i * 4));
    EXPECT_EQ((Seen{10, 11, 12, 13, 14}), seen(table));
    EXPECT_LE(source->asked, 11);
    table->setContentOffset({0, 0});   // far from the start
    EXPECT_EQ((Seen{999995, 999996, 999997, 999998, 999999}), seen(table));
    EXPECT_LE(source->asked, 17);
    for (int i = 0; i < 1000; ++i) table->updateCellAtIndex(i);
    EXPECT_LE(source->asked, 17);
}

TEST_F(TableViewTest, ComputesRowPositionsInLongLists)
{
    TableRows rows;
    rows.read(100000, [](auto) { return 33.3; });
    EXPECT_NEAR(3330000, rows.getTotal(), 0.01);
    EXPECT_EQ(99999, rows.getAt(3329990));
    EXPECT_EQ(-1, rows.getAt(-1));
    EXPECT_EQ(-1, rows.getAt(3330001));
}

TEST_F(TableViewTest, FollowsInsertionsAndRemovals)
{
    for (auto order : {TOP_DOWN, BOTTOM_UP}) {
        auto* table = makeTable(5, order);
        const auto check = [&](const char* step) {
            Seen expected(source->data.begin(), source->data.end());
            if (order == BOTTOM_UP) std::ranges::reverse(expected);
            expected.resize(5, -1);
            Seen shown = seen(table);
            EXPECT_EQ(expected, shown) << step;
        };
        source->data.insert(source->data.begin() + 1, 100);
        table->insertCellAtIndex(1);
        source->data.erase(source->data.begin());
        table->removeCellAtIndex(0);
        check("one after the other");
        source->data.pop_back();
        table->removeCellAtIndex(4);
        check("without its last row");
        source->data = {7, 8};
        for (int index : {3, 2, 1, 0}) table->removeCellAtIndex(index);
        table->insertCellAtIndex(0);
        table->insertCellAtIndex(1);
        check("all at once");
        source->data[1] = 9;
        table->updateCellAtIndex(1);
        check("another number");
        table->removeFromParent();
    }
}

TEST_F(TableViewTest, KeepsItsUpperEdgeWhenRowsChange)
{
    auto* table = makeTable(100);
    table->setContentOffset(table->getContentOffset() + Vec2(0, 400));
    EXPECT_EQ((Seen{10, 11, 12, 13, 14}), seen(table));
    source->data.push_back(1000);
    table->insertCellAtIndex(100);
    EXPECT_EQ((Seen{10, 11, 12, 13, 14}), seen(table));
    source->data.erase(source->data.begin() + 12);
    table->removeCellAtIndex(12);
    EXPECT_EQ((Seen{10, 11, 13, 14, 15}), seen(table));
}

/// A shop removes the row that was tapped, at the end of the list.
TEST_F(TableViewTest, LeavesNoGapAfterTheLastRowIsRemoved)
{
    auto* table = makeTable(10);
    table->setContentOffset(Vec2::ZERO);
    table->onCell = [&](TableView*, TableViewCell* cell, TableView::CellEvent event) {
        if (event != TOUCHED) return;
        source->data.erase(source->data.begin() + cell->getIdx());
        table->removeCellAtIndex(cell->getIdx());
    };
    stage.tap(50, 100);
    stage.steps(60);
    EXPECT_EQ((Seen{4, 5, 6, 8, 9}), seen(table));
}

TEST_F(TableViewTest, ReportsATapOnTheRowWhereItBegan)
{
    const RefPtr table = makeTable(3);
    stage.tap(50, 150);
    EXPECT_EQ("highlight 1, unhighlight 1, touched 1, ", takeEvents());
    stage.tap(50, 20);
    EXPECT_EQ("", takeEvents()) << "the tap was below all rows";
    stage.touchBegan(50, 150);
    stage.touchMoved(230, 150);
    stage.touchEnded(230, 150);
    EXPECT_EQ("highlight 1, unhighlight 1, ", takeEvents());
    stage.steps(60);

    stage.touchBegan(50, 150);
    source->data[1] = 4;
    table->updateCellAtIndex(1);
    stage.touchEnded(50, 150);
    EXPECT_EQ("highlight 1, highlight 4, unhighlight 4, touched 4, ", takeEvents());

    const std::function<void()> ends[]{[&] { table->setTouchEnabled(false); }, [&] { table->setVisible(false); },
        [&] { table->removeFromParent(); }, [&] { stage.touchCancelled(50, 20); }};
    for (auto& end : ends) {
        stage.touchBegan(50, 110);
        end();
        stage.step();
        stage.touchEnded(50, 110);
        EXPECT_EQ("highlight 2, unhighlight 2, ", takeEvents());
        table->setTouchEnabled(true);
        table->setVisible(true);
        if (!table->getParent()) stage.scene()->addChild(table);
    }

    stage.touchBegan(50, 190);
    source->data = {5, 6, 7};
    table->reloadData();
    stage.touchEnded(50, 190);
    EXPECT_EQ("highlight 0, unhighlight 0, ", takeEvents()) << "the row was removed";
}

TEST_F(TableViewTest, SurvivesHandlersThatChangeIt)
{
    const std::function<void(TableView*)> changes[]{[](auto* self) { self->reloadData(); },
        [](auto* self) {
            self->setContentOffset({0, -100});
        },
        [](auto* self) { self->removeCellAtIndex(3); }, [](auto* self) { self->insertCellAtIndex(0); },
        [](auto* self) { self->updateCellAtIndex(2); }, [](auto* self) { self->setVisible(false); },
        [](auto* self) { self->setSource(nullptr); }, [](auto* self) { self->removeFromParent(); }};
    constexpr int scrolled = 4, made = 5;   // the lower numbers are events of a cell
    for (auto& change : changes) {
        for (int trigger = 0; trigger <= made; ++trigger) {
            auto* table = makeTable(50);
            int calls = 0;
            const auto act = [&, table] {
                ++calls;
                change(table);
            };
            if (trigger == scrolled) table->onScroll = [&](ScrollView*) { act(); };
            else if (trigger == made) source->onMake = [&](std::ptrdiff_t) { act(); };
            else
                table->onCell = [&](TableView*, TableViewCell*, TableView::CellEvent event) {
                    if (int(event) == trigger) act();
                };
            const auto check = [&] {   // two changes of the offset, and the table gives up each after 20 attempts
                EXPECT_LE(std::exchange(calls, 0), 40) << &change - changes << " in " << trigger;
            };
            stage.step();   // from now on, only the scene owns it
            check();
            stage.tap(50, 150);
            check();
            stage.touchBegan(50, 150);
            for (float y : {180, 300}) {
                stage.touchMoved(50, y);
                check();
            }
            stage.touchEnded(50, 300);
            for (int i = 0; i < 10; ++i) {   // frames that aren't drawn
                stage.director()->getScheduler()->update(1 / 60.0f);
                check();
            }
            source->onMake = nullptr;
            stage.scene()->removeAllChildren();
            stage.step();
        }
    }
}

TEST_F(TableViewTest, AcceptsMissingAndRepeatedCells)
{
    auto* table = makeTable(10);
    class Strange : public Numbers {
    public:
        using Numbers::Numbers;
        TableViewCell* makeCell(TableView&, std::ptrdiff_t index) override { return index % 2 ? nullptr : cell.get(); }
        RefPtr<TableViewCell> cell = TableViewCell::create();   // the same cell for all rows
    };
    auto strange = std::make_shared<Strange>(10);
    table->setSource(strange);
    table->reloadData();
    EXPECT_EQ(1, table->getContainer()->getChildrenCount());
    strange->height = 0;
    table->reloadData();
    EXPECT_EQ(0, table->getContainer()->getChildrenCount());
    strange->data.clear();
    table->reloadData();
    EXPECT_EQ(Size::ZERO, table->getContentSize());
}

TEST_F(TableViewTest, LetsASourceReuseItsOwnCells)
{
    auto* table = makeTable(1000);
    class Keeper : public Numbers {
    public:
        using Numbers::Numbers;
        TableViewCell* makeCell(TableView&, std::ptrdiff_t index) override
        {
            cells[index % 10]->setTag(int(index));
            return cells[index % 10];
        }
        std::vector<RefPtr<TableViewCell>> cells;
    };
    auto keeper = std::make_shared<Keeper>(1000);
    for (int i = 0; i < 10; ++i) keeper->cells.emplace_back(TableViewCell::create());
    table->setSource(keeper);
    table->reloadData();
    for (int i = 0; i < 100; ++i) table->setContentOffset(table->getContentOffset() + Vec2(0, 30));
    EXPECT_EQ((Seen{75, 76, 77, 78, 79}), seen(table));
    int free = 0;
    for (; auto* cell = table->dequeueCell(); ++free) EXPECT_EQ(nullptr, cell->getParent());
    EXPECT_LE(free, 10);
}
