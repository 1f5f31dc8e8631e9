#pragma once

#include "engine/2d/menu/MenuItem.h"

namespace cc {

/// An item that shows a text, or any other node. It grows while a finger is on it, and turns grey when disabled.
class MenuItemLabel : public MenuItem {
public:
    static MenuItemLabel* create(Node* label, const Callback& callback = nullptr);
    bool initWithLabel(Node* label, const Callback& callback);

    void setLabel(Node* label);
    Node* getLabel() const { return _label; }
    void setString(const std::string& text);                                  // for a label that is a LabelProtocol
    void setDisabledColor(const Color3B& color) { _disabledColor = color; }   // for the next time
    const Color3B& getDisabledColor() const { return _disabledColor; }

    void activate() override;
    void selected() override;
    void unselected() override;
    void setEnabled(bool enabled) override;
    void onExit() override;

private:
    void zoomTo(float scale);

    RefPtr<Node> _label;
    Color3B _colorBackup = Color3B::WHITE, _disabledColor{126, 126, 126};
    float _originalScale = 1;   // when no finger is on it
};

/// Scripts and scene files know the name; it adds nothing.
class MenuItemAtlasFont : public MenuItemLabel {};

}
