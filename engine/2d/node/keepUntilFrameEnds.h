#pragma once

#include "engine/2d/node/Node.h"

namespace cc {

/// For a node that adds or removes children while it is visited. Their handlers may remove it or any node above it, and
/// the visits of all those are still under way.
inline void keepUntilFrameEnds(Node* node)
{
    for (; node; node = node->getParent()) {
        node->retain();
        node->autorelease();
    }
}

}
