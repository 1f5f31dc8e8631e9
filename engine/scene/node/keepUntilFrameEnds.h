#pragma once

#include "engine/scene/node/Node.h"

namespace cc {

/// Keeps a node and its ancestors alive until the frame ends. Call this before a node adds or removes children during a
/// visit: their event handlers may remove any of these nodes, whose visits aren't finished yet.
inline void keepUntilFrameEnds(Node* node)
{
    for (; node; node = node->getParent()) {
        node->retain();
        node->autorelease();
    }
}

}
