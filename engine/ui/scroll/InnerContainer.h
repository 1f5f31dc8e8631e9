#pragma once

#include "engine/ui/scroll/ScrollView.h"

namespace cc::ui {

/// The content of a scroll view. In a list, it draws only the rows near the view, so long lists are as fast as short
/// ones.
class InnerContainer : public Layout {
public:
    explicit InnerContainer(ScrollView* view);
    void detachFromView() { _view = nullptr; }   // a script may keep this container longer than the view
    void setList(bool isList) { _isList = isList; }

    using Layout::removeChild;
    void removeChild(Node* child, bool cleanup) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void reorderChild(Node* child, int localZOrder) override;

protected:
    bool isVirtualized() const override { return _isList; }
    void onChildMoved(const Widget& child) override;
    Size getPercentBase() const override;
    void arrange() override;
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;
    Widget* createCloneInstance() const override { return Layout::create(); }

private:
    struct Rows {
        std::ptrdiff_t begin = 0, end = 0;
        bool contains(std::ptrdiff_t row) const { return row >= begin && row < end; }
    };
    bool canSkipRows() const;
    Rows getRowsNearView() const;
    bool isMoved(std::ptrdiff_t row) const { return std::ranges::binary_search(_movedRows, row); }

    ScrollView* _view;
    bool _isList = false;
    /// The distance from the start of the list to the end of each row. Empty if rows can't be skipped, because some
    /// children aren't widgets or aren't in the order of the list.
    std::vector<float> _rowEnds;
    std::vector<std::ptrdiff_t> _movedRows;   // moved after the layout, so they may be anywhere; sorted
    Rows _visited;                            // rows that may still have touch listeners, except for moved ones
};

}
