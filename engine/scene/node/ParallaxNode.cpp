#include "engine/scene/node/ParallaxNode.h"

#include "engine/base/Log.h"

namespace cc {

void ParallaxNode::PointObject::place(const Vec2& parallaxPosition) const
{
    child->setPosition(
        Vec2(offset.x + parallaxPosition.x * (ratio.x - 1), offset.y + parallaxPosition.y * (ratio.y - 1)));
}

void ParallaxNode::addChild(Node* child, int localZOrder, const Vec2& parallaxRatio, const Vec2& positionOffset)
{
    const PointObject object{child, parallaxRatio, positionOffset};
    const Vec2 position = absolutePosition();
    if (child && !isWithin(child)) object.place(position);
    if (_lastPosition != position) _lastPosition.reset();   // this node may return there before the next visit
    if (attachChild(_children, child, localZOrder, child ? child->getTag() : INVALID_TAG))
        _parallaxArray.push_back(object);
}

void ParallaxNode::addChild(Node*, int, int) { log("ParallaxNode: a child needs a ratio"); }

void ParallaxNode::removeChild(Node* child, bool cleanup)
{
    std::erase_if(_parallaxArray, [&](const PointObject& object) { return object.child == child; });
    Node::removeChild(child, cleanup);
}

void ParallaxNode::removeAllChildrenWithCleanup(bool cleanup)
{
    _parallaxArray.clear();
    Node::removeAllChildrenWithCleanup(cleanup);
}

Vec2 ParallaxNode::absolutePosition() const
{
    Vec2 position = _position;
    for (const Node* node = _parent; node; node = node->getParent()) position += node->getPosition();
    return position;
}

void ParallaxNode::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    const Vec2 position = absolutePosition();
    if (_lastPosition != position)
        for (const PointObject& object : _parallaxArray) object.place(position);
    _lastPosition = position;
    Node::visitContent(renderer, transform, transformUpdated);
}

}
