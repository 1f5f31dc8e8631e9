#include "engine/ui/scroll/InnerContainer.h"

namespace cc::ui {

InnerContainer::InnerContainer(ScrollView* view) : _view(view)
{
    setTouchEnabled(false);
    setCascadeColorEnabled(true);   // the scroll view decides whether its colours cascade
    setCascadeOpacityEnabled(true);
}

void InnerContainer::removeChild(Node* child, bool cleanup)
{
    const RefPtr keep(child);
    Layout::removeChild(child, cleanup);
    if (_view && child && child->getParent() != this) _view->onChildRemoved(child);
}

void InnerContainer::removeAllChildrenWithCleanup(bool cleanup)
{
    const Vector<Node*> children = _children;
    Layout::removeAllChildrenWithCleanup(cleanup);
    for (Node* child : children)
        if (_view && child->getParent() != this) _view->onChildRemoved(child);
}

void InnerContainer::reorderChild(Node* child, int localZOrder)
{
    Layout::reorderChild(child, localZOrder);
    _rowEnds.clear();
}

void InnerContainer::onChildMoved(const Widget& child)
{
    if (_rowEnds.empty()) return;
    const auto row = std::ranges::find(_children, &child) - _children.begin();
    const auto position = std::ranges::lower_bound(_movedRows, row);
    if (position == _movedRows.end() || *position != row) _movedRows.insert(position, row);
}

/// In a list, percentages refer to the length that was set for the content. The real length depends on the rows, so
/// rows with a percentage of it would grow with each layout.
Size InnerContainer::getPercentBase() const
{
    Size base = getSize();
    if (!_isList || !_view) return base;
    const Size given = _view->getGivenContentSize();
    if (getLayoutType() == Type::VERTICAL) base.height = given.height;
    else base.width = given.width;
    return base;
}

void InnerContainer::arrange()
{
    _rowEnds.clear();
    _movedRows.clear();
    Layout::arrange();
    _visited = {0, _children.size()};   // a row may have another index now
    const bool isVertical = getLayoutType() == Type::VERTICAL;
    if (!_isList || (!isVertical && getLayoutType() != Type::HORIZONTAL)) return;
    for (Node* child : _children) {
        auto* row = dynamic_cast<Widget*>(child);
        if (!row) return _rowEnds.clear();
        _rowEnds.push_back(isVertical ? getSize().height - row->getBottomInParent() : row->getRightInParent());
    }
}

/// Rows outside of the view can be skipped only if the view clips them and the content isn't scaled. When a script
/// draws the content itself, for example into a texture, all rows are needed.
bool InnerContainer::canSkipRows() const
{
    return !_rowEnds.empty() && _view && _view->isDrawing() && _view->isClippingEnabled() && _scaleX == 1 &&
           _scaleY == 1 && !isClippingEnabled();
}

/// Adds the length of one view on both sides, because some rows draw outside of their own size.
InnerContainer::Rows InnerContainer::getRowsNearView() const
{
    const bool isVertical = getLayoutType() == Type::VERTICAL;
    const float length = isVertical ? _view->getSize().height : _view->getSize().width;
    const float start = isVertical ? getTopInParent() - length : -getLeftInParent();
    const auto begin = _rowEnds.begin();
    const auto first = std::upper_bound(begin, _rowEnds.end(), start - length);
    const auto last = std::lower_bound(first, _rowEnds.end(), start + 2 * length);
    return {first - begin, std::min<std::ptrdiff_t>(last - begin + 1, _rowEnds.size())};
}

void InnerContainer::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    sortAllChildren();
    if (!canSkipRows()) {
        _visited = {0, _children.size()};
        return Layout::visitContent(renderer, transform, transformUpdated);
    }
    for (Node* part : _protectedChildren) part->visit(renderer, transform, transformUpdated);
    const Rows rows = getRowsNearView();
    const auto visit = [&](std::ptrdiff_t row) { _children[row]->visit(renderer, transform, transformUpdated); };
    const auto behind = std::ranges::lower_bound(_movedRows, rows.begin);
    std::for_each(_movedRows.begin(), behind, visit);
    for (std::ptrdiff_t row = rows.begin; row < rows.end; ++row) visit(row);
    std::for_each(std::ranges::lower_bound(_movedRows, rows.end), _movedRows.end(), visit);

    for (std::ptrdiff_t row = _visited.begin; row < _visited.end; ++row)
        if (!rows.contains(row) && !isMoved(row)) static_cast<Widget*>(_children[row])->onScrolledOut();
    _visited = rows;
}

}
