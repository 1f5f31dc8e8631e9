#pragma once

#include "engine/2d/menu/MenuItemSprite.h"

namespace cc {

class SpriteFrame;

/// An item that loads its pictures. An empty name, or one of no picture, leaves that state without one.
class MenuItemImage : public MenuItemSprite {
public:
    static MenuItemImage* create() { return createWithInit<MenuItemImage>(); }
    static MenuItemImage* create(const std::string& normalImage, const std::string& selectedImage,
        const std::string& disabledImage = {}, const Callback& callback = nullptr);
    bool init() override { return initWithNormalImage({}, {}, {}, nullptr); }
    bool initWithNormalImage(const std::string& normalImage, const std::string& selectedImage,
        const std::string& disabledImage, const Callback& callback);

    void setNormalSpriteFrame(SpriteFrame* frame);
    void setSelectedSpriteFrame(SpriteFrame* frame);
    void setDisabledSpriteFrame(SpriteFrame* frame);
};

}
