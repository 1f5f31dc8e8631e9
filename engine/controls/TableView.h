#pragma once

#include "engine/controls/ScrollView.h"
#include "engine/controls/TableRows.h"

#include <deque>
#include <memory>
#include <optional>

namespace cc::extension {

/// A node that shows one row of a TableView. When that row scrolls out of view, the cell is used for another row.
class TableViewCell : public Node {
public:
    static TableViewCell* create() { return createWithInit<TableViewCell>(); }
    std::ptrdiff_t getIdx() const { return _index; }
    void setIdx(std::ptrdiff_t index) { _index = index; }
    void reset() { _index = CC_INVALID_INDEX; }

private:
    std::ptrdiff_t _index = CC_INVALID_INDEX;
};

class TableView;

/// Provides the rows of a table.
class TableSource {
public:
    virtual ~TableSource() = default;
    virtual std::ptrdiff_t countRows(TableView& table) = 0;
    /// Returns a function for the sizes of rows. The table calls getSizes once and then the function for each row,
    /// because there may be a million rows.
    virtual std::function<Size(std::ptrdiff_t index)> getSizes(TableView& table) = 0;
    virtual TableViewCell* makeCell(TableView& table, std::ptrdiff_t index) = 0;   // may be a cell from dequeueCell()
};

/// A list for any number of rows. Only the rows in view have cells, and the cell of a row that scrolls out of view is
/// used for another row. By default, the first row is at the bottom; for a usual list, call `setVerticalFillOrder(0)`.
class TableView : public ScrollView {
public:
    enum class VerticalFillOrder { TOP_DOWN, BOTTOM_UP };
    enum class CellEvent { TOUCHED, HIGHLIGHT, UNHIGHLIGHT, WILL_RECYCLE };

    static TableView* create(std::shared_ptr<TableSource> source, const Size& viewSize, Node* container = nullptr);
    TableView() { setDirection(Direction::VERTICAL); }

    void setSource(std::shared_ptr<TableSource> source) { _source = std::move(source); }
    void setVerticalFillOrder(VerticalFillOrder order);
    VerticalFillOrder getVerticalFillOrder() const { return _fillOrder; }
    /// Called for events of cells. In a table, onScroll is called only if there are rows.
    Callback<void(TableView*, TableViewCell*, CellEvent)> onCell;

    void reloadData();   // reads all rows again, and scrolls to the start
    // Call one of these after a change of a single row. After several changes, call them for each row in turn.
    void updateCellAtIndex(std::ptrdiff_t index);
    void insertCellAtIndex(std::ptrdiff_t index);
    void removeCellAtIndex(std::ptrdiff_t index);
    TableViewCell* cellAtIndex(std::ptrdiff_t index) const;   // null if the row isn't in view
    TableViewCell* dequeueCell();                             // a cell that is no longer used, or null
    void _updateContentSize();
    void scrollViewDidScroll() { didScroll(); }

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;

protected:
    void didScroll() override;
    void endDrag(const Vec2& velocity) override;

private:
    struct Row {
        RefPtr<TableViewCell> cell;   // null if the source returned none
        bool isRequested = false;
    };

    bool isHorizontal() const { return getDirection() == Direction::HORIZONTAL; }
    bool isTopDown() const { return !isHorizontal() && _fillOrder == VerticalFillOrder::TOP_DOWN; }
    std::ptrdiff_t countRows();
    void readRows();
    void rowsChanged(int by);
    void applyChanges(float delta = 0);
    TableRows::Range getRowsInView() const;
    void showRows();
    bool tryToShowRows();
    Row* getRow(std::ptrdiff_t index);
    void positionCell(TableViewCell& cell, std::ptrdiff_t index);
    void recycle(const RefPtr<TableViewCell>& cell);
    void sendEvent(TableViewCell* cell, CellEvent event);
    void highlight(TableViewCell* cell);
    void unhighlight();

    std::shared_ptr<TableSource> _source;
    VerticalFillOrder _fillOrder = VerticalFillOrder::BOTTOM_UP;
    std::optional<Direction> _startDirection;   // the direction in which it last scrolled to the start

    TableRows _rows;
    std::vector<float> _columnHeights;   // only for horizontal tables; TOP_DOWN aligns cells to the upper edge
    std::ptrdiff_t _count = 0;           // number of rows that the source has now
    std::ptrdiff_t _reportedCount = 0;   // the number of rows by the reported insertions and removals
    std::deque<Row> _visibleRows;        // the rows in view
    std::ptrdiff_t _firstVisible = 0;    // index of the first row in view
    Vector<TableViewCell*> _freeCells;
    std::ptrdiff_t _maxVisibleRows = 0;
    RefPtr<TableViewCell> _highlighted;   // the cell under the touch

    unsigned _changes = 0;   // incremented with each change; functions that call handlers start again if it has changed
    bool _isShowing = false, _isReloading = false, _isHighlighting = false;
};

}
