// Measures a table with a million rows, as a ratio to one with a hundred. A script creates the rows. Run it in the root
// folder of the project.
#include "bench/Times.h"
#include "engine/controls/TableView.h"
#include "engine/file/FileUtils.h"
#include "script/bind/Callback.h"
#include "script/host/LuaEngine.h"
#include "tests/support/Stage.h"

#include <cstdio>
#include <filesystem>

using namespace cc;
using extension::TableView;

namespace {

constexpr int width = 480, height = 640, rowHeight = 16, frames = 300, framesInTurn = 30;

constexpr const char* makeTables = R"lua(
    local height, width = 16, 480
    local made, tables = 0, {}
    local function makeTable(rows, buttons)
        local list = cc.TableView:create {width = width, height = 640}
        list:setVerticalFillOrder(0)
        list:registerScriptHandler(function() return rows end, 8)
        list:registerScriptHandler(function() return height, width end, 6)
        list:registerScriptHandler(function(_, index)
            made = made + 1
            local cell = list:dequeueCell()
            if not cell then
                cell = cc.TableViewCell:create()
                cell:addChild(cc.Label:createWithTTF('', 'MicroHei.ttf', 12), 0, 1)
                for i = 1, buttons do
                    local button = cc.ControlButton:create(cc.Scale9Sprite:create 'button.png')
                    button:setPreferredSize {width = 30, height = 14}
                    button:setPosition(100 + i * 35, height / 2)
                    cell:addChild(button)
                end
            end
            cell:getChildByTag(1):setString('Row ' .. index + 1)
            return cell
        end, 7)
        list:reloadData()
        list:retain()
        return list
    end
    for i, case in ipairs {{100, 0}, {1e6, 0}, {100, 10}, {1e6, 10}} do tables[i] = makeTable(unpack(case)) end
    function getTable(i) return tables[i] end
    function countMade() return made end
)lua";

class Bench {
public:
    Bench()
    {
        _stage.director()->setProjection(Director::Projection::_2D);
        const auto games = std::filesystem::absolute("tests/games/");
        FileUtils::getInstance()->setSearchPaths({games / "text/res/fonts/", games / "widgets/res/"});
    }

    bool start() { return LuaEngine::getInstance()->getLuaStack().executeString(makeTables); }

    void run()
    {
        std::puts("                              100 rows   a million  ratio   99th %  allocations  rows made");
        const auto scroll = [](TableView& table, int frame) { scrollTo(table, frame * 3); };
        const auto jump = [](TableView& table, int frame) {
            scrollTo(table, frame % 2 ? 0 : table.getContentSize().height - height);
        };
        compare("scrolling past 54 rows", 1, scroll);
        compare("with ten buttons a row", 3, scroll);
        compare("jumping from end to end", 1, jump);
        compare(
            "reloaded", 1, [](TableView& table, int) { table.reloadData(); }, 10);
    }

private:
    static void scrollTo(TableView& table, float fromTop)
    {
        table.setContentOffset({0, table.minContainerOffset().y + fromTop});
    }

    /// Compares the tables `first` and `first + 1`. The second one has ten thousand times as many rows.
    void compare(const char* name, int first, void (*update)(TableView& table, int frame), int number = frames)
    {
        Times few, many;
        int made = 0;
        for (int turn = 0; turn < number; turn += framesInTurn)   // so that a busy machine slows down both
            for (Times* times : {&few, &many}) {
                TableView& table = *ask<TableView*>("getTable", times == &few ? first : first + 1);
                _stage.scene()->removeAllChildren();
                _stage.scene()->addChild(&table);
                update(table, turn);
                _stage.steps(2);
                const int before = ask<int>("countMade");
                for (int frame = turn + 1; frame < std::min(turn + framesInTurn, number); ++frame)
                    times->measure([&] {
                        update(table, frame);
                        _stage.step();
                    });
                if (times == &many) made += ask<int>("countMade") - before;
            }
        const double time = many.part(0.5);
        std::printf("%-28s %6.2f ms %8.2f ms %6.2f %8.2f %12.1f %10d\n", name, few.part(0.5), time,
            time / few.part(0.5), many.part(0.99), many.getAllocations(), made);
    }

    template<class R, class... A> static R ask(const char* function, A... arguments)
    {
        script::Call call(function);
        return call.run(arguments...) ? call.resultAs<R>() : R{};
    }

    test::Stage _stage{width, height};
};

}

int main()
{
    Bench bench;
    if (!bench.start()) return 1;
    bench.run();
}
