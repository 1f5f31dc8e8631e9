#pragma once

#include "platform/Platform.h"

namespace platform {

/// Base class of windows and off-screen surfaces. A desktop has a real keyboard, so the game is never covered by one.
class DesktopSurface : public Surface {
public:
    DesktopSurface(int width, int height) : _width(width), _height(height) {}

    int width() const override { return _width; }
    int height() const override { return _height; }
    float scale() const override { return 1; }
    void showKeyboard(bool show) override;
    bool isKeyboardShown() const override { return _keyboardShown; }
    void placeCaret(float, float, float) override {}   // without a window, there is no input method
    void endComposing() override {}
    std::string clipboard() const override { return _clipboard; }
    void setClipboard(const std::string& text) override { _clipboard = text; }
    void moveBy(float, float) override {}   // not needed, because no keyboard covers the surface

protected:
    int _width, _height;

private:
    bool _keyboardShown = false;
    std::string _clipboard;   // stands in for the clipboard of the desktop if there is no window
};

}
