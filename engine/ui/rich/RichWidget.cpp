#include "engine/ui/rich/RichWidget.h"

#include "engine/2d/node/keepUntilFrameEnds.h"

namespace cc::ui {

RichWidget::RichWidget(Flow::Tags tags) : _container(Node::create()), _tags(tags)
{
    _container->setAnchorPoint(getAnchorPoint());
    _container->setCascadeColorEnabled(true);   // of what comes from above the widget
    _container->setCascadeOpacityEnabled(true);
    addPart(_container, 0);
}

void RichWidget::copySpecialProperties(const Widget& model)
{
    auto& text = static_cast<const RichWidget&>(model);
    _verticalSpace = text._verticalSpace;
    for (auto& [part, shown] : text._parts)
        if (part->isShareable()) insertPart(part, atEnd);
}

void RichWidget::insertPart(RichPart* part, std::ptrdiff_t index)
{
    if (!part) return;
    _parts.insert(_parts.begin() + std::clamp<std::ptrdiff_t>(index, 0, _parts.size()), {part});
    _formatDirty = true;
}

void RichWidget::removePart(std::ptrdiff_t index)
{
    if (index < 0 || index >= std::ssize(_parts)) return;
    _parts.erase(_parts.begin() + index);
    _formatDirty = true;
}

void RichWidget::removePart(RichPart* part)
{
    const auto found = std::ranges::find_if(_parts, [part](const Part& known) { return known.part == part; });
    if (found != _parts.end()) removePart(found - _parts.begin());
}

void RichWidget::formatText()
{
    if (!_formatDirty || _isFormatting) return;
    keepUntilFrameEnds(this);
    _formatDirty = false;
    _isFormatting = true;

    // What runs on the nodes of a script goes on, unless they are no longer shown.
    const Vector<Node*> shownBefore = _container->getChildren();
    layOutParts();
    for (Node* node : shownBefore)
        if (!node->getParent()) node->cleanup();
    _isFormatting = false;
}

void RichWidget::ignoreContentAdaptWithSize(bool ignore)
{
    if (ignore == isIgnoreContentAdaptWithSize()) return;
    _formatDirty = true;
    Widget::ignoreContentAdaptWithSize(ignore);
}

void RichWidget::setAnchorPoint(const Vec2& anchorPoint)
{
    Widget::setAnchorPoint(anchorPoint);
    _container->setAnchorPoint(anchorPoint);
}

void RichWidget::onSizeChanged()
{
    Widget::onSizeChanged();
    if (!isIgnoreContentAdaptWithSize()) _formatDirty = true;
}

void RichWidget::visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated)
{
    if (!isEnabled()) return;
    formatText();
    Widget::visit(renderer, parentTransform, parentTransformUpdated);
}

void RichWidget::layOutParts()
{
    const bool isWrapping = !isIgnoreContentAdaptWithSize();
    Flow flow(isWrapping ? getCustomSize().width : Flow::unlimited);
    for (auto& [part, shown] : _parts) flow.add(*part, shown);
    const Size size = isWrapping ? flow.place(*_container, getCustomSize().height, _verticalSpace, _tags)
                                 : flow.place(*_container, flow.getHeight(0), 0, _tags);
    _container->setContentSize(isWrapping ? getCustomSize() : size);
    updateContentSizeWithTextureSize(_container->getContentSize());
    placeContainer();
}

}
