#include "engine/ui/rich/RichWidget.h"

#include "engine/scene/node/keepUntilFrameEnds.h"

namespace cc::ui {

RichWidget::RichWidget(Flow::Tags tags) : _container(Node::create()), _flow(tags)
{
    _container->setAnchorPoint(getAnchorPoint());
    _container->setCascadeColorEnabled(true);   // the parts get the colours of the widget's parents
    _container->setCascadeOpacityEnabled(true);
    addPart(_container, 0);
}

void RichWidget::copySpecialProperties(const Widget& model)
{
    auto& text = static_cast<const RichWidget&>(model);
    _settings = text._settings;
    for (auto& [part, nodes] : text._parts)
        if (part->isShareable()) insertPart(part, atEnd);
}

void RichWidget::insertPart(RichPart* part, std::ptrdiff_t index)
{
    if (!part) return;
    index = std::clamp<std::ptrdiff_t>(index, 0, _parts.size());
    _parts.insert(_parts.begin() + index, {part});
    markChanged(index);
}

void RichWidget::removePart(std::ptrdiff_t index)
{
    if (index < 0 || index >= std::ssize(_parts)) return;
    _flow.remove(_parts[index].nodes);
    _parts.erase(_parts.begin() + index);
    markChanged(index);
}

void RichWidget::removePart(RichPart* part)
{
    const auto found = std::ranges::find_if(_parts, [part](const Part& known) { return known.part == part; });
    if (found != _parts.end()) removePart(found - _parts.begin());
}

void RichWidget::setVerticalSpace(float space)
{
    _settings.verticalSpace = space;
    _unchangedParts = 0;
}

void RichWidget::formatText()
{
    if (!_formatDirty || _isFormatting) return;
    keepUntilFrameEnds(this);
    _formatDirty = false;
    _isFormatting = true;
    layOutParts();
    _isFormatting = false;
}

void RichWidget::ignoreContentAdaptWithSize(bool ignore)
{
    if (ignore == isIgnoreContentAdaptWithSize()) return;
    markChanged(0);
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
    if (!isIgnoreContentAdaptWithSize()) markChanged(0);
}

void RichWidget::visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated)
{
    if (!isEnabled()) return;
    formatText();
    Widget::visit(renderer, parentTransform, parentTransformUpdated);
}

void RichWidget::markChanged(std::ptrdiff_t firstPart)
{
    _unchangedParts = std::min(_unchangedParts, firstPart);
    _formatDirty = true;
}

void RichWidget::layOutParts()
{
    const bool isWrapping = !isIgnoreContentAdaptWithSize();
    if (_changesSeen != RichPart::getChanges()) _unchangedParts = 0;
    _changesSeen = RichPart::getChanges();
    _flow.rewind(_unchangedParts > 0 ? _parts[_unchangedParts - 1].nodes.end : Flow::Position(),
        isWrapping ? getCustomSize().width : Flow::unlimited);
    for (std::ptrdiff_t i = _unchangedParts; i < std::ssize(_parts); ++i) {
        auto& [part, nodes] = _parts[i];
        _flow.add(*part, nodes);
        // Nodes of scripts are laid out each time, because their size may change.
        if (i == _unchangedParts && part->isShareable()) ++_unchangedParts;
    }
    const Size size = isWrapping ? getCustomSize() : _flow.getLastRowSize();
    _flow.layOut(*_container, size.height, isWrapping ? _settings.verticalSpace : 0);
    _container->setContentSize(size);
    updateContentSizeWithTextureSize(size);
    placeContainer();
}

}
