#include "engine/ui/PictureWidget.h"

namespace cc::ui {

void PictureWidget::setScale9Enabled(bool enabled)
{
    if (enabled == _settings.scale9Enabled) return;
    _settings.scale9Enabled = enabled;
    for (std::size_t i = 0; i < _stretchable; ++i) _pictures[i]->setScale9Enabled(enabled);
    if (enabled) _settings.ignoredSizeBefore = isIgnoreContentAdaptWithSize();
    Widget::ignoreContentAdaptWithSize(!enabled && _settings.ignoredSizeBefore);
    updateSize();
    showState();
}

void PictureWidget::ignoreContentAdaptWithSize(bool ignore)
{
    if (_settings.scale9Enabled && ignore) return;
    _settings.ignoredSizeBefore = ignore;
    Widget::ignoreContentAdaptWithSize(ignore);
}

void PictureWidget::load(WidgetPicture& picture, const std::string& name, TextureResType type)
{
    picture.load(name, type);
    updateSize();
    showState();
}

WidgetPicture& PictureWidget::pictureForState(
    WidgetPicture& normal, WidgetPicture& pressed, WidgetPicture& disabled) const
{
    if (getState() == State::PRESSED && pressed.isLoaded()) return pressed;
    if (getState() == State::DISABLED && disabled.isLoaded()) return disabled;
    return normal;
}

void PictureWidget::copySpecialProperties(const Widget& model)
{
    auto& widget = static_cast<const PictureWidget&>(model);
    _settings = widget._settings;
    for (std::size_t i = 0; i < _pictures.size(); ++i) _pictures[i]->copy(*widget._pictures[i]);
}

}
