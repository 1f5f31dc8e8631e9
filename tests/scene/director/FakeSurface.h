#pragma once

#include "platform/Platform.h"

namespace test {

/// A large screen. The test sends its input.
class FakeSurface : public platform::Surface {
public:
    void makeCurrent() override {}
    void present() override {}
    int width() const override { return 2048; }
    int height() const override { return 1536; }
    float scale() const override { return 2; }
    void showKeyboard(bool show) override { _keyboardShown = show; }
    bool isKeyboardShown() const override { return _keyboardShown; }
    void placeCaret(float, float, float) override {}
    void endComposing() override {}
    std::string clipboard() const override { return ""; }
    void setClipboard(const std::string&) override {}
    void moveBy(float distance, float) override { moved = distance; }

    float moved = -1;

private:
    bool _keyboardShown = false;
};

}
