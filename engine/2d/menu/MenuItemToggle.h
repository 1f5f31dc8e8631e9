#pragma once

#include "engine/2d/menu/MenuItem.h"

namespace cc {

/// Shows one of several items, and with each tap the next one.
class MenuItemToggle : public MenuItem {
public:
    static MenuItemToggle* create(MenuItem* item = nullptr);
    ~MenuItemToggle() override;
    bool initWithItem(MenuItem* item);

    // Neither changes what is shown.
    void addSubItem(MenuItem* item);
    void setSubItems(const Vector<MenuItem*>& items) { _subItems = items; }

    void setSelectedIndex(unsigned index);   // one that no item has changes nothing
    unsigned getSelectedIndex() const { return _selectedIndex; }
    MenuItem* getSelectedItem() const;   // null without one

    void activate() override;
    void selected() override;
    void unselected() override;
    void setEnabled(bool enabled) override;

private:
    MenuItem* getShownItem() const;

    Vector<MenuItem*> _subItems;
    unsigned _selectedIndex = -1;   // before there is an item
};

}
