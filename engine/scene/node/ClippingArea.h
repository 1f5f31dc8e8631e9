#pragma once

#include "engine/scene/node/Node.h"

namespace cc {

/// Interface of nodes that hide their children outside of an area. There, the children get no touches, either.
class ClippingArea {
public:
    virtual bool showsChildrenAt(const Vec2& worldPoint) const = 0;

protected:
    ~ClippingArea() = default;
};

bool isShown(const Node& node);   // whether the node and all its ancestors are visible
bool hasVisibleParents(const Node& node);

/// Whether all ancestors are visible, and none of them clips the node at this point.
bool isShownAt(const Node& node, const Vec2& worldPoint);

}
