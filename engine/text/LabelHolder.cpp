#include "engine/text/LabelHolder.h"

namespace cc {

LabelHolder::LabelHolder() : _label(Label::create())
{
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    setCascadeOpacityEnabled(true);
    addChild(_label);
}

const Vec2& LabelHolder::getAnchorPointInPoints() const
{
    fitToLabel();
    return Node::getAnchorPointInPoints();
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

/// Asking the label for its size lays out the text. The label is in the middle of the node, so that a negative scale
/// mirrors it in place.
void LabelHolder::fitToLabel() const
{
    const Size& size = _label->getContentSize();
    if (size == _contentSize) return;
    const_cast<LabelHolder*>(this)->setContentSize(size);
    _label->setPosition(Vec2(size.width, size.height) * 0.5f);
}

}
