#pragma once

#include "platform/Platform.h"

namespace platform {

/// What a window and the off-screen picture have in common: a size, and a real keyboard, which covers nothing.
class DesktopSurface : public Surface {
public:
    DesktopSurface(int width, int height) : _width(width), _height(height) {}

    int width() const override { return _width; }
    int height() const override { return _height; }
    float scale() const override { return 1; }
    void showKeyboard(bool show) override;
    bool isKeyboardShown() const override { return _keyboardShown; }
    void placeCaret(float, float, float) override {}   // nothing opens without a window
    void endComposing() override {}
    std::string clipboard() const override { return _clipboard; }
    void setClipboard(const std::string& text) override { _clipboard = text; }
    void moveBy(float, float) override {}   // it is in nobody's way

protected:
    int _width, _height;

private:
    bool _keyboardShown = false;
    std::string _clipboard;   // its own, without a desktop
};

}
