#include "engine/2d/menu/MenuItemSprite.h"

#include <algorithm>

namespace cc {

MenuItemSprite* MenuItemSprite::create(Node* normal, Node* selected, Node* disabled, const Callback& callback)
{
    return cc::create<MenuItemSprite>(
        [&](MenuItemSprite& item) { return item.initWithNormalSprite(normal, selected, disabled, callback); });
}

bool MenuItemSprite::initWithNormalSprite(Node* normal, Node* selected, Node* disabled, const Callback& callback)
{
    initWithCallback(callback);
    setNormalImage(normal);
    setSelectedImage(selected);
    setDisabledImage(disabled);
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
    return true;
}

void MenuItemSprite::setImage(State state, Node* image)
{
    // If the normal image is set for another state as well, that state can stay empty: it shows the normal image
    // anyway.
    if (image == _images[state] || (image && image == _images[NORMAL])) return;
    const RefPtr keep(image);   // a handler may remove the image when it enters
    if (image) {
        image->setAnchorPoint(Vec2::ZERO);
        addChild(image, 0, state + 1);
        if (image->getParent() != this) return;   // the image contains this item
        if (state == NORMAL) setContentSize(image->getContentSize());
    }
    const RefPtr previous = std::exchange(_images[state], image);
    if (previous && std::ranges::count(_images, previous) == 0) removeChild(previous);
    updateImagesVisibility();
}

void MenuItemSprite::selected()
{
    MenuItem::selected();
    if (_images[NORMAL]) show(_images[SELECTED] ? _images[SELECTED] : _images[NORMAL]);
}

void MenuItemSprite::unselected()
{
    MenuItem::unselected();
    updateImagesVisibility();
}

void MenuItemSprite::setEnabled(bool enabled)
{
    if (enabled == _enabled) return;
    MenuItem::setEnabled(enabled);
    updateImagesVisibility();
}

void MenuItemSprite::updateImagesVisibility()
{
    show(!_enabled && _images[DISABLED] ? _images[DISABLED] : _images[NORMAL]);
}

void MenuItemSprite::show(Node* shown)
{
    for (Node* image : _images)
        if (image) image->setVisible(image == shown);
}

}
