#pragma once

#include "engine/controls/ScrollView.h"
#include "engine/controls/TableRows.h"
#include "engine/controls/TableViewCell.h"

#include <deque>
#include <memory>
#include <optional>

namespace cc::extension {

class TableView;

/// What a table shows.
class TableSource {
public:
    virtual ~TableSource() = default;
    virtual std::ptrdiff_t countRows(TableView& table) = 0;
    /// Tells the size of each row. It is asked for once for all of them, and there may be a million.
    virtual std::function<Size(std::ptrdiff_t index)> getSizes(TableView& table) = 0;
    virtual TableViewCell* makeCell(TableView& table, std::ptrdiff_t index) = 0;   // or one that is free again
};

/// A list of rows, however long: only those in view have cells, and a cell whose row leaves is there for another one.
class TableView : public ScrollView {
public:
    enum class VerticalFillOrder { TOP_DOWN, BOTTOM_UP };
    enum class CellEvent { TOUCHED, HIGHLIGHT, UNHIGHLIGHT, WILL_RECYCLE };

    static TableView* create(std::shared_ptr<TableSource> source, const Size& viewSize, Node* container = nullptr);
    TableView() { setDirection(Direction::VERTICAL); }

    void setSource(std::shared_ptr<TableSource> source) { _source = std::move(source); }
    void setVerticalFillOrder(VerticalFillOrder order);
    VerticalFillOrder getVerticalFillOrder() const { return _fillOrder; }
    std::function<void(TableView*, TableViewCell*, CellEvent)> onCell;   // onScroll is told only while there are rows

    void reloadData();   // goes back to the start
    // For data that has changed in one place. After several changes, these may be called one after the other.
    void updateCellAtIndex(std::ptrdiff_t index);
    void insertCellAtIndex(std::ptrdiff_t index);
    void removeCellAtIndex(std::ptrdiff_t index);
    TableViewCell* cellAtIndex(std::ptrdiff_t index) const;   // null for a row that is not in view
    TableViewCell* dequeueCell();                             // one that is free, or null
    void _updateContentSize();
    void scrollViewDidScroll() { didScroll(); }

    void onEnter() override;
    void clearPressed(Touch* touch) override;
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;

protected:
    void didScroll() override;
    void letGo(const Vec2& speed) override;

private:
    struct Row {
        RefPtr<TableViewCell> cell;   // null where the source had none
        bool isAsked = false;
    };

    bool isHorizontal() const { return getDirection() == Direction::HORIZONTAL; }
    bool isTopDown() const { return !isHorizontal() && _fillOrder == VerticalFillOrder::TOP_DOWN; }
    std::ptrdiff_t countRows();
    void readRows();
    void rowsChanged(int by);
    void settle(float delta = 0);
    TableRows::Range getRowsInView() const;
    void showRows();
    bool tryToShowRows();
    Row* getRow(std::ptrdiff_t index);
    void place(TableViewCell& cell, std::ptrdiff_t index);
    void recycle(const RefPtr<TableViewCell>& cell);
    void tell(TableViewCell* cell, CellEvent event);
    TableViewCell* getCellAt(Touch* touch) const;
    void highlight(TableViewCell* cell);
    void unhighlight();

    std::shared_ptr<TableSource> _source;
    VerticalFillOrder _fillOrder = VerticalFillOrder::BOTTOM_UP;
    std::optional<Direction> _startedIn;   // the direction in which it last went to the start

    TableRows _rows;
    std::vector<float> _columnHeights;   // when it is horizontal: filled top down, they hang from its upper edge
    std::ptrdiff_t _count = 0;           // of the rows that the source has now
    std::ptrdiff_t _told = 0;            // the same, by what it was told of changes
    std::deque<Row> _live;               // those in view
    std::ptrdiff_t _first = 0;           // the index of the first of them
    Vector<TableViewCell*> _free;
    std::ptrdiff_t _mostLive = 0;
    RefPtr<TableViewCell> _highlighted;   // the one under the touch
    RefPtr<Touch> _pausedTouch;           // was on a row when the table was paused, and may still tap it

    unsigned _changes = 0;   // tells a function that calls out whether it has to start anew
    bool _isShowing = false, _isReloading = false, _isHighlighting = false;
};

}
