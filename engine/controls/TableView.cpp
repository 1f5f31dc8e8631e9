#include "engine/controls/TableView.h"

#include "engine/base/Log.h"
#include "engine/base/ScopedFlag.h"
#include "engine/scene/director/Device.h"

namespace cc::extension {

namespace {

constexpr std::ptrdiff_t maxRows = 10'000'000;
constexpr int maxAttempts = 20;   // to show the rows, in case handlers change the table each time

}

TableView* TableView::create(std::shared_ptr<TableSource> source, const Size& viewSize, Node* container)
{
    auto* table = cc::create<TableView>([&](TableView& table) { return table.initWithViewSize(viewSize, container); });
    if (!table) return nullptr;
    table->setSource(std::move(source));
    table->reloadData();
    return table;
}

void TableView::setVerticalFillOrder(VerticalFillOrder order)
{
    if (order == _fillOrder) return;
    _fillOrder = order;
    if (!_visibleRows.empty()) reloadData();
}

// ---- the data

void TableView::reloadData()
{
    if (_isReloading) return;   // a handler has called it again
    _isReloading = true;
    ++_changes;
    while (!_visibleRows.empty()) {
        const RefPtr cell = _visibleRows.front().cell;
        _visibleRows.pop_front();
        recycle(cell);
    }
    readRows();
    _isReloading = false;
    _startDirection.reset();
    _updateContentSize();
    didScroll();   // the handler may arrange the cells, which didn't exist at its last call
}

std::ptrdiff_t TableView::countRows()
{
    const auto source = _source;   // a handler may replace the source
    return source ? std::clamp<std::ptrdiff_t>(source->countRows(*this), 0, maxRows) : 0;
}

void TableView::readRows()
{
    const auto source = _source;
    const std::ptrdiff_t count = countRows();
    TableRows rows = std::exchange(_rows, {});   // reuses its memory; handlers see a table without rows meanwhile
    std::vector<float> heights;
    const auto sizeOf = count > 0 ? source->getSizes(*this) : nullptr;
    rows.read(count, [&, isHorizontal = isHorizontal()](std::ptrdiff_t index) {
        const Size size = sizeOf(index);
        if (isHorizontal) heights.push_back(size.height);
        return isHorizontal ? size.width : size.height;
    });
    _rows = std::move(rows);
    _columnHeights = std::move(heights);
    _count = _reportedCount = count;
}

void TableView::_updateContentSize()
{
    const Size& view = getViewSize();
    const float length = _rows.getTotal();
    setContentSize(_rows.getCount() == 0 ? Size::ZERO
                   : isHorizontal()      ? Size(length, view.height)
                                         : Size(view.width, length));
    if (_startDirection == getDirection()) return;
    _startDirection = getDirection();
    setContentOffset(isHorizontal() ? Vec2::ZERO : Vec2(0, minContainerOffset().y));
}

void TableView::updateCellAtIndex(std::ptrdiff_t index)
{
    Row* row = getRow(index);
    if (!row) return;
    const RefPtr cell = std::exchange(*row, {}).cell;
    const bool isPressed = cell && cell == _highlighted;
    if (isPressed) _highlighted = nullptr;   // the row stays pressed, but may get another cell
    recycle(cell);
    if (isPressed && _freeCells.contains(cell)) {   // dequeueCell() returns it first, or another row would look pressed
        _freeCells.eraseObject(cell);
        _freeCells.insert(0, cell);
    }
    showRows();
    if (isPressed && isDragging()) highlight(cellAtIndex(index));
}

void TableView::insertCellAtIndex(std::ptrdiff_t index)
{
    if (index < 0 || index > _reportedCount) return;
    if (getRow(index)) _visibleRows.emplace(_visibleRows.begin() + (index - _firstVisible));
    else if (index < _firstVisible) ++_firstVisible;
    rowsChanged(1);
}

void TableView::removeCellAtIndex(std::ptrdiff_t index)
{
    if (index < 0 || index >= _reportedCount) return;
    RefPtr<TableViewCell> cell;
    if (const Row* row = getRow(index)) {
        cell = row->cell;
        _visibleRows.erase(_visibleRows.begin() + (index - _firstVisible));
    } else if (index < _firstVisible) {
        --_firstVisible;
    }
    ++_changes;
    recycle(cell);
    rowsChanged(-1);
}

/// Scripts may change several rows of their data before they report each change, or report a change before they make
/// it. So the sizes are read when the number of rows fits the reported changes, or else in the next frame.
void TableView::rowsChanged(int by)
{
    ++_changes;
    _reportedCount += by;
    if (countRows() == _reportedCount) applyChanges();
    else scheduleOnce(selector(&TableView::applyChanges), 0);
}

void TableView::applyChanges(float)
{
    unschedule(selector(&TableView::applyChanges));
    const double before = _rows.getTotal();
    readRows();
    _updateContentSize();
    for (std::ptrdiff_t i = _firstVisible; Row* row = getRow(i); ++i)
        if (row->cell && i < _rows.getCount()) positionCell(*row->cell, i);

    Vec2 offset = getContentOffset();
    if (isTopDown()) offset.y += (before - _rows.getTotal()) * getZoomScale();   // keeps the upper edge in place
    if (!isTouchMoved()) offset = getRestOffset(offset);
    if (offset != getContentOffset()) setContentOffset(offset);
    else showRows();
}

// ---- the cells

TableViewCell* TableView::cellAtIndex(std::ptrdiff_t index) const
{
    const Row* row = const_cast<TableView*>(this)->getRow(index);
    return row ? row->cell : nullptr;
}

TableView::Row* TableView::getRow(std::ptrdiff_t index)
{
    return index >= _firstVisible && index < _firstVisible + std::ssize(_visibleRows)
               ? &_visibleRows[index - _firstVisible]
               : nullptr;
}

TableViewCell* TableView::dequeueCell()
{
    if (_freeCells.empty()) return nullptr;
    TableViewCell* cell = _freeCells.front();
    cell->retain();
    cell->autorelease();
    _freeCells.erase(0);
    return cell;
}

void TableView::didScroll()
{
    _count = countRows();
    if (_count == 0) return;
    ScrollView::didScroll();
    showRows();
}

TableRows::Range TableView::getRowsInView() const
{
    const Vec2 offset = getContentOffset();
    const Size& view = getViewSize();
    const double scale = getZoomScale(), start = (isHorizontal() ? -offset.x : -offset.y) / scale;
    const double end = start + (isHorizontal() ? view.width : view.height) / scale, total = _rows.getTotal();
    const auto [first, last] =
        isTopDown() ? _rows.getBetween(total - end, total - start) : _rows.getBetween(start, end);
    return {std::min(first, _count), std::min(last, _count)};
}

void TableView::showRows()
{
    ++_changes;
    if (_isShowing) return;   // a handler has called this; the outer call will start again
    _isShowing = true;
    bool isDone = false;
    for (int attempt = 0; attempt < maxAttempts && !isDone; ++attempt) isDone = tryToShowRows();
    if (!isDone) log("TableView: gave up showing its rows, because its handlers change the table each time");
    _isShowing = false;
}

/// Returns false if a handler has changed the table meanwhile.
bool TableView::tryToShowRows()
{
    const unsigned changes = _changes;
    const auto [begin, end] = getRowsInView();
    while (!_visibleRows.empty() && (_firstVisible < begin || _firstVisible + std::ssize(_visibleRows) > end)) {
        const bool isFirst = _firstVisible < begin;
        const RefPtr cell = (isFirst ? _visibleRows.front() : _visibleRows.back()).cell;
        if (isFirst) _visibleRows.pop_front();
        else _visibleRows.pop_back();
        _firstVisible += isFirst;
        recycle(cell);
        if (changes != _changes) return false;
    }
    if (_visibleRows.empty()) _firstVisible = begin;
    for (; _firstVisible > begin; --_firstVisible) _visibleRows.emplace_front();
    _visibleRows.resize(std::max(end - begin, std::ptrdiff_t(0)));
    _maxVisibleRows = std::max(_maxVisibleRows, std::ssize(_visibleRows));

    const auto source = _source;
    for (std::ptrdiff_t i = begin; i < end; ++i) {
        if (getRow(i)->isRequested) continue;
        const bool isSeen = source && _rows.getEnd(i) > _rows.getStart(i);
        const RefPtr<TableViewCell> cell = isSeen ? source->makeCell(*this, i) : nullptr;
        if (cell) {   // it may still belong to another row, or be in the list of free cells
            _freeCells.eraseObject(cell);
            for (Row& row : _visibleRows)
                if (row.cell == cell) row.cell = nullptr;
        }
        if (changes != _changes) {
            recycle(cell);
            return false;
        }
        *getRow(i) = {cell, true};
        if (cell) positionCell(*cell, i);
        if (changes != _changes) return false;
    }
    return true;
}

void TableView::positionCell(TableViewCell& cell, std::ptrdiff_t index)
{
    const double start = isTopDown() ? _rows.getTotal() - _rows.getEnd(index) : _rows.getStart(index);
    const bool alignsToTop = _fillOrder == VerticalFillOrder::TOP_DOWN && index < std::ssize(_columnHeights);
    cell.setIdx(index);
    cell.setAnchorPoint(Vec2::ZERO);
    cell.setPosition(
        isHorizontal() ? Vec2(start, alignsToTop ? getViewSize().height - _columnHeights[index] : 0) : Vec2(0, start));
    if (cell.getParent() != getContainer()) holdContainer()->addChild(&cell);
}

void TableView::recycle(const RefPtr<TableViewCell>& cell)
{
    if (!cell) return;
    if (cell == _highlighted) unhighlight();
    sendEvent(cell, CellEvent::WILL_RECYCLE);
    cell->reset();
    if (cell->getParent() == getContainer()) holdContainer()->removeChild(cell, true);
    if (_freeCells.size() < _maxVisibleRows && !_freeCells.contains(cell)) _freeCells.pushBack(cell);
}

void TableView::sendEvent(TableViewCell* cell, CellEvent event)
{
    if (cell) onCell(this, cell, event);
}

// ---- touches

/// If the handler updates the row, the row's new cell is highlighted without another event.
void TableView::highlight(TableViewCell* cell)
{
    _highlighted = cell;
    const ScopedFlag isHighlighting(_isHighlighting);
    if (!isHighlighting.wasSet()) sendEvent(cell, CellEvent::HIGHLIGHT);
}

void TableView::unhighlight()
{
    const RefPtr cell = std::exchange(_highlighted, nullptr);
    sendEvent(cell, CellEvent::UNHIGHLIGHT);
}

bool TableView::onTouchBegan(Touch* touch, Event* event)
{
    const bool wasDecelerating = isDecelerating();
    if (!ScrollView::onTouchBegan(touch, event)) return false;
    unhighlight();
    if (!isDragging() || !isHeldBy(touch) || wasDecelerating) return true;
    const Vec2 point = getContainer()->convertTouchToNodeSpace(touch);
    const double fromStart = isTopDown() ? _rows.getTotal() - point.y : point.y;
    highlight(cellAtIndex(_rows.getAt(isHorizontal() ? point.x : fromStart)));
    return true;
}

void TableView::onTouchMoved(Touch* touch, Event* event)
{
    if (!canScrollWith(touch)) return;
    ScrollView::onTouchMoved(touch, event);
    const float distance = touch->getLocation().distance(touch->getStartLocation());
    if (isTouchMoved() || distance > Device::getTapDistance(false)) unhighlight();
}

void TableView::onTouchEnded(Touch* touch, Event* event)
{
    if (!isHeldBy(touch)) return;   // the touch began on a button in a row
    const RefPtr cell = _highlighted;
    const std::ptrdiff_t index = cell ? cell->getIdx() : CC_INVALID_INDEX;
    unhighlight();
    if (cell && _visible && isInView(touch->getLocation()))
        sendEvent(cell->getIdx() == index ? cell.get() : cellAtIndex(index), CellEvent::TOUCHED);
    ScrollView::onTouchEnded(touch, event);
}

void TableView::endDrag(const Vec2& velocity)
{
    ScrollView::endDrag(velocity);
    unhighlight();
}

}
