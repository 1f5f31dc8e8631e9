#include "engine/scene/node/ClippingArea.h"

namespace cc {

bool isShown(const Node& node)
{
    const Node* above = &node;
    while (above && above->isVisible()) above = above->getParent();
    return !above;
}

bool hasVisibleParents(const Node& node) { return !node.getParent() || isShown(*node.getParent()); }

bool isShownAt(const Node& node, const Vec2& worldPoint)
{
    for (const Node* above = node.getParent(); above; above = above->getParent()) {
        if (!above->isVisible()) return false;
        const auto* area = dynamic_cast<const ClippingArea*>(above);
        if (area && !area->showsChildrenAt(worldPoint)) return false;
    }
    return true;
}

}
