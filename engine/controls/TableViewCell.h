#pragma once

#include "engine/scene/node/Node.h"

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

}
