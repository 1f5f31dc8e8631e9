#pragma once

#include "engine/2d/menu/MenuItemSprite.h"

namespace cc {

class SpriteFrame;

/// A menu item that loads the image for each of its states. If a file name is empty or the file is missing, that state
/// has no image.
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
