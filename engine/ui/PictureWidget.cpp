#include "engine/ui/PictureWidget.h"

namespace cc::ui {

void PictureWidget::setScale9Enabled(bool enabled)
{
    if (enabled == _scale9Enabled) return;
    _scale9Enabled = enabled;
    for (std::size_t i = 0; i < _stretchable; ++i) _pictures[i]->setScale9Enabled(enabled);
    if (enabled) _ignoredSizeBefore = isIgnoreContentAdaptWithSize();
    Widget::ignoreContentAdaptWithSize(!enabled && _ignoredSizeBefore);
    markForFit();
    showState();
}

void PictureWidget::ignoreContentAdaptWithSize(bool ignore)
{
    if (_scale9Enabled && ignore) return;
    _ignoredSizeBefore = ignore;
    Widget::ignoreContentAdaptWithSize(ignore);
}

void PictureWidget::load(WidgetPicture& picture, const std::string& name, TextureResType type)
{
    picture.load(name, type);
    updateSize();
    showState();
}

void PictureWidget::copySpecialProperties(const Widget& model)
{
    auto& widget = static_cast<const PictureWidget&>(model);
    _scale9Enabled = widget._scale9Enabled;
    _ignoredSizeBefore = widget._ignoredSizeBefore;
    for (std::size_t i = 0; i < _pictures.size(); ++i) _pictures[i]->copy(*widget._pictures[i]);
}

}
