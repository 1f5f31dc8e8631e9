#pragma once

#include "engine/ui/scroll/ScrollView.h"

namespace cc::ui {

/// The content of a scroll view. Of a list it draws only the rows near the view, however many there are.
class InnerContainer : public Layout {
public:
    explicit InnerContainer(ScrollView* view);
    void leaveView() { _view = nullptr; }   // a script may keep it longer
    void setList(bool isList) { _isList = isList; }

    using Layout::removeChild;
    void removeChild(Node* child, bool cleanup) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void reorderChild(Node* child, int localZOrder) override;

protected:
    bool hidesMost() const override { return _isList; }
    void childMoved(const Widget& child) override;
    Size getRoom() const override;
    void arrange() override;
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;
    Widget* createCloneInstance() const override { return Layout::create(); }

private:
    struct Rows {
        std::ptrdiff_t begin = 0, end = 0;
        bool contains(std::ptrdiff_t row) const { return row >= begin && row < end; }
    };
    bool canSkipRows() const;
    Rows getRowsInSight() const;
    bool isMoved(std::ptrdiff_t row) const { return std::ranges::binary_search(_movedRows, row); }

    ScrollView* _view;
    bool _isList = false;
    /// Where each row ends, measured from the begin of the list. Empty while its children are not just rows in their order.
    std::vector<float> _farEdges;
    std::vector<std::ptrdiff_t> _movedRows;   // since then, so they may be anywhere
    Rows _visited;                            // in the last frame, or some of them
};

}
