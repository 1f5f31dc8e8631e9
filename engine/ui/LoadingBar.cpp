#include "engine/ui/LoadingBar.h"

#include "engine/base/Complaint.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

#include <algorithm>
#include <cmath>

namespace cc::ui {

LoadingBar* LoadingBar::create(const std::string& name, float percent)
{
    LoadingBar* bar = create();
    bar->loadTexture(name);
    if (!bar->_bar.isLoaded() && SpriteFrameCache::getInstance()->getSpriteFrameByName(name, true))
        complain(name + ": for a sprite sheet, call loadTexture(name, 1)");
    bar->setPercent(percent);
    return bar;
}

void LoadingBar::copySpecialProperties(const Widget& model)
{
    _settings = static_cast<const LoadingBar&>(model)._settings;
    showPercent();
    PictureWidget::copySpecialProperties(model);
}

void LoadingBar::setDirection(Direction direction)
{
    _settings.direction = direction;
    showPercent();
}

void LoadingBar::setPercent(float percent)
{
    if (std::isnan(percent)) return;
    _settings.percent = std::clamp(percent, 0.0f, 100.0f);
    showPercent();
}

void LoadingBar::fitRenderers() { _bar.fit({Vec2::ZERO, getSize()}, !isIgnoreContentAdaptWithSize()); }

}
