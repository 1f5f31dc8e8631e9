#pragma once

#include "engine/2d/menu/MenuItemLabel.h"

namespace cc {

/// A menu item that shows text in a system font.
class MenuItemFont : public MenuItemLabel {
public:
    static MenuItemFont* create(const std::string& text, const Callback& callback = nullptr);
    bool initWithString(const std::string& text, const Callback& callback);

    // The font of items that are created from now on
    static void setFontSize(int size);
    static int getFontSize();
    static void setFontName(const std::string& name);
    static const std::string& getFontName();

    // The font of this item
    void setFontSizeObj(int size);
    int getFontSizeObj() const { return _fontSize; }
    void setFontNameObj(const std::string& name);
    const std::string& getFontNameObj() const { return _fontName; }

private:
    void updateFont();

    int _fontSize = 0;
    std::string _fontName;
};

}
