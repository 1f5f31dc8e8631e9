#include "engine/2d/menu/MenuItemImage.h"

#include "engine/scene/sprite/Sprite.h"

namespace cc {

MenuItemImage* MenuItemImage::create(const std::string& normalImage, const std::string& selectedImage,
    const std::string& disabledImage, const Callback& callback)
{
    return cc::create<MenuItemImage>([&](MenuItemImage& item) {
        return item.initWithNormalImage(normalImage, selectedImage, disabledImage, callback);
    });
}

bool MenuItemImage::initWithNormalImage(const std::string& normalImage, const std::string& selectedImage,
    const std::string& disabledImage, const Callback& callback)
{
    const auto load = [](const std::string& name) { return name.empty() ? nullptr : Sprite::create(name); };
    return initWithNormalSprite(load(normalImage), load(selectedImage), load(disabledImage), callback);
}

void MenuItemImage::setNormalSpriteFrame(SpriteFrame* frame) { setNormalImage(Sprite::createWithSpriteFrame(frame)); }

void MenuItemImage::setSelectedSpriteFrame(SpriteFrame* frame)
{
    setSelectedImage(Sprite::createWithSpriteFrame(frame));
}

void MenuItemImage::setDisabledSpriteFrame(SpriteFrame* frame)
{
    setDisabledImage(Sprite::createWithSpriteFrame(frame));
}

}
