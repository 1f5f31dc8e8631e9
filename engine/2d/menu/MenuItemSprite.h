#pragma once

#include "engine/2d/menu/MenuItem.h"

#include <array>

namespace cc {

/// A menu item with an image for each of its states. Only the normal image is needed; it sets the size of the item.
class MenuItemSprite : public MenuItem {
public:
    static MenuItemSprite* create(
        Node* normal, Node* selected, Node* disabled = nullptr, const Callback& callback = nullptr);
    bool initWithNormalSprite(Node* normal, Node* selected, Node* disabled, const Callback& callback);

    void setNormalImage(Node* image) { setImage(NORMAL, image); }
    Node* getNormalImage() const { return _images[NORMAL]; }
    void setSelectedImage(Node* image) { setImage(SELECTED, image); }
    Node* getSelectedImage() const { return _images[SELECTED]; }
    void setDisabledImage(Node* image) { setImage(DISABLED, image); }
    Node* getDisabledImage() const { return _images[DISABLED]; }

    void selected() override;
    void unselected() override;
    void setEnabled(bool enabled) override;

private:
    enum State { NORMAL, SELECTED, DISABLED, STATES };
    void setImage(State state, Node* image);
    void updateImagesVisibility();
    void show(Node* image);

    std::array<RefPtr<Node>, STATES> _images;
};

}
