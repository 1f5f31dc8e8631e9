#include "engine/text/LabelHolder.h"

namespace cc {

LabelHolder::LabelHolder() : _label(Label::create())
{
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    setCascadeOpacityEnabled(true);
    addChild(_label);
}

const Size& LabelHolder::getContentSize() const
{
    fitToLabel();
    return Node::getContentSize();
}

const Mat4& LabelHolder::getNodeToParentTransform() const
{
    fitToLabel();
    return Node::getNodeToParentTransform();
}

void LabelHolder::visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated)
{
    fitToLabel();
    Node::visit(renderer, parentTransform, parentTransformUpdated);
}

/// The label lays itself out when it is asked for its size. It stands in the middle, where it can be mirrored in place.
void LabelHolder::fitToLabel() const
{
    const Size& size = _label->getContentSize();
    if (size == _contentSize) return;
    const_cast<LabelHolder*>(this)->setContentSize(size);
    _label->setPosition(Vec2(size.width, size.height) * 0.5f);
}

}
