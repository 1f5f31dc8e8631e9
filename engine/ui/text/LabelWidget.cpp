#include "engine/ui/text/LabelWidget.h"

namespace cc::ui {

LabelWidget::LabelWidget(Label* label) : _label(label) { addPart(label, -1); }

void LabelWidget::copySpecialProperties(const Widget& model)
{
    _label->copyText(*static_cast<const LabelWidget&>(model)._label);
}

void LabelWidget::setString(const std::string& text)
{
    _label->setString(text);
    updateSize();
}

void LabelWidget::fitRenderers()
{
    const Vec2 scale = getLabelScale();
    _label->setScale(isFlippedX() ? -scale.x : scale.x, isFlippedY() ? -scale.y : scale.y);
    _label->setPosition(getSize().width / 2, getSize().height / 2);
}

Vec2 LabelWidget::getLabelScale() const
{
    const Size size = _label->getContentSize();
    const bool isStretched = !isIgnoreContentAdaptWithSize() && size.width > 0 && size.height > 0;
    return isStretched ? Vec2(getSize().width / size.width, getSize().height / size.height) : Vec2(1, 1);
}

}
