#pragma once

#include "engine/2d/node/Node.h"

namespace cc::extension {

/// Shows a row of a table, and later on another one.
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
