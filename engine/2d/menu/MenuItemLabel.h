#pragma once

#include "engine/2d/menu/MenuItem.h"

namespace cc {

/// A menu item that shows a label or any other node. It grows while a touch is on it, and turns grey when it is
/// disabled.
class MenuItemLabel : public MenuItem {
public:
    static MenuItemLabel* create(Node* label, const Callback& callback = nullptr);
    bool initWithLabel(Node* label, const Callback& callback);

    void setLabel(Node* label);
    Node* getLabel() const { return _label; }
    void setString(const std::string& text);                                  // only if the node is a label
    void setDisabledColor(const Color3B& color) { _disabledColor = color; }   // used from the next setEnabled(false) on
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
    float _originalScale = 1;   // while no touch is on it
};

/// The same as MenuItemLabel. Scripts and scene files use this name as well.
class MenuItemAtlasFont : public MenuItemLabel {};

}
