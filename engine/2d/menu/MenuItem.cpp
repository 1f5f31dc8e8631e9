#include "engine/2d/menu/MenuItem.h"

#include "engine/base/StringUtils.h"

namespace cc {

bool MenuItem::initWithCallback(const Callback& callback)
{
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    _callback = callback;
    _selected = false;
    _enabled = true;
    return true;
}

std::string MenuItem::getDescription() const { return StringUtils::format("<MenuItem | tag = %d>", _tag); }

void MenuItem::activate()
{
    if (!_enabled) return;
    _callback(this);
    sendScriptEvent(MenuScriptData{this});
}

Rect MenuItem::rect() const
{
    const Size& size = getContentSize();
    return {{_position.x - size.width * _anchorPoint.x, _position.y - size.height * _anchorPoint.y}, size};
}

}
