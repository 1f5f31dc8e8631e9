#include "engine/2d/menu/MenuItemLabel.h"

#include "engine/scene/action/PropertyAction.h"
#include "engine/text/LabelProtocol.h"

namespace cc {

namespace {

constexpr int zoomTag = int(0xc0c05002);
constexpr float zoomTime = 0.1f, zoomScale = 1.2f;

/// Labels with a distance field are drawn at another scale than getScaleX() returns.
Size sizeOf(const Node& label)
{
    const float scale = label.getScaleX();
    return label.getContentSize() * (scale == 0 ? 1 : label.Node::getScaleX() / scale);
}

}

MenuItemLabel* MenuItemLabel::create(Node* label, const Callback& callback)
{
    return cc::create<MenuItemLabel>([&](MenuItemLabel& item) { return item.initWithLabel(label, callback); });
}

bool MenuItemLabel::initWithLabel(Node* label, const Callback& callback)
{
    initWithCallback(callback);
    setLabel(label);
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
    return true;
}

void MenuItemLabel::setLabel(Node* label)
{
    if (label == _label) return;
    const RefPtr keep(label);   // a handler may remove the label when it enters
    if (label) {
        label->setAnchorPoint(Vec2::ZERO);
        addChild(label);
        if (label->getParent() != this) return;   // the label contains this item
        setContentSize(sizeOf(*label));
    }
    const RefPtr previous = std::exchange(_label, label);
    if (previous) removeChild(previous);
}

void MenuItemLabel::setString(const std::string& text)
{
    auto* label = dynamic_cast<LabelProtocol*>(_label.get());
    if (!label) return;
    label->setString(text);
    setContentSize(sizeOf(*_label));
}

void MenuItemLabel::activate()
{
    if (!_enabled) return;
    const bool isZoomed = _selected || getActionByTag(zoomTag);
    stopAllActions();
    if (isZoomed) setScale(_originalScale);
    MenuItem::activate();
}

void MenuItemLabel::selected()
{
    if (!_enabled) return;
    if (!_selected && !getActionByTag(zoomTag)) _originalScale = getScale();
    MenuItem::selected();
    zoomTo(_originalScale * zoomScale);
}

void MenuItemLabel::unselected()
{
    if (!_selected) return;
    MenuItem::unselected();
    zoomTo(_originalScale);
}

void MenuItemLabel::zoomTo(float scale)
{
    stopActionByTag(zoomTag);
    if (!_running) return setScale(scale);   // outside of the scene, nobody sees an animation
    auto* zoom = ScaleTo::create(zoomTime, scale);
    zoom->setTag(zoomTag);
    runAction(zoom);
}

void MenuItemLabel::setEnabled(bool enabled)
{
    if (enabled == _enabled) return;
    MenuItem::setEnabled(enabled);
    if (!enabled) _colorBackup = getColor();
    setColor(enabled ? _colorBackup : _disabledColor);
}

void MenuItemLabel::onExit()
{
    MenuItem::onExit();
    if (getActionByTag(zoomTag)) zoomTo(_originalScale);   // or it might stay half zoomed
}

}
