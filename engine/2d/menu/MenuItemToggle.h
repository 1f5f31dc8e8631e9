#pragma once

#include "engine/2d/menu/MenuItem.h"

namespace cc {

/// A menu item that shows one of several items, and the next one after each tap.
class MenuItemToggle : public MenuItem {
public:
    static MenuItemToggle* create(MenuItem* item = nullptr);
    ~MenuItemToggle() override;
    bool initWithItem(MenuItem* item);

    // These don't change which item is shown.
    void addSubItem(MenuItem* item);
    void setSubItems(const Vector<MenuItem*>& items) { _subItems = items; }

    void setSelectedIndex(unsigned index);   // ignored if there is no such item
    unsigned getSelectedIndex() const { return _selectedIndex; }
    MenuItem* getSelectedItem() const;   // null if there is none

    void activate() override;
    void selected() override;
    void unselected() override;
    void setEnabled(bool enabled) override;

private:
    MenuItem* getShownItem() const;

    Vector<MenuItem*> _subItems;
    unsigned _selectedIndex = -1;   // none yet
};

}
