#pragma once

#include "engine/2d/node/Node.h"

namespace cc {

/// A node that hides its children outside of an area. There they take no touches either.
class ClippingArea {
public:
    virtual bool showsChildrenAt(const Vec2& worldPoint) const = 0;

protected:
    ~ClippingArea() = default;
};

bool isShown(const Node& node);   // it is visible, and so is everything that it lies in
bool hasVisibleParents(const Node& node);

/// Whether everything that the node lies in is visible and hides nothing of it at this point.
bool isShownAt(const Node& node, const Vec2& worldPoint);

}
