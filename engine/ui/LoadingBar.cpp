#include "engine/ui/LoadingBar.h"

namespace cc::ui {

LoadingBar* LoadingBar::create(const std::string& name, float percent)
{
    LoadingBar* bar = create();
    bar->loadTexture(name);
    bar->setPercent(percent);
    return bar;
}

void LoadingBar::copySpecialProperties(const Widget& model)
{
    auto& bar = static_cast<const LoadingBar&>(model);
    _direction = bar._direction;
    _percent = bar._percent;
    showPercent();
    PictureWidget::copySpecialProperties(model);
}

void LoadingBar::setDirection(Direction direction)
{
    _direction = direction;
    showPercent();
}

void LoadingBar::setPercent(float percent)
{
    if (!(percent >= 0 && percent <= 100)) return;
    _percent = percent;
    showPercent();
}

void LoadingBar::fitRenderers() { _bar.fit({Vec2::ZERO, getSize()}, !isIgnoreContentAdaptWithSize()); }

}
