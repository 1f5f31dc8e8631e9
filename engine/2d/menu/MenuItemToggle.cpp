#include "engine/2d/menu/MenuItemToggle.h"

namespace cc {

static constexpr int shownItemTag = int(0xc0c05001);

MenuItemToggle* MenuItemToggle::create(MenuItem* item)
{
    return cc::create<MenuItemToggle>([&](MenuItemToggle& toggle) { return toggle.initWithItem(item); });
}

MenuItemToggle::~MenuItemToggle()
{
    for (MenuItem* item : _subItems) item->cleanup();   // items that aren't shown may still have actions
}

bool MenuItemToggle::initWithItem(MenuItem* item)
{
    initWithCallback(nullptr);
    addSubItem(item);
    setSelectedIndex(0);
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
    return true;
}

void MenuItemToggle::addSubItem(MenuItem* item)
{
    if (item) _subItems.pushBack(item);
}

MenuItem* MenuItemToggle::getSelectedItem() const
{
    return _selectedIndex < std::size_t(_subItems.size()) ? _subItems[_selectedIndex] : nullptr;
}

MenuItem* MenuItemToggle::getShownItem() const { return dynamic_cast<MenuItem*>(getChildByTag(shownItemTag)); }

void MenuItemToggle::setSelectedIndex(unsigned index)
{
    if (index >= std::size_t(_subItems.size())) return;
    _selectedIndex = index;
    const RefPtr item = _subItems[index];   // keeps it, since removeChild and addChild call handlers
    if (item->getParent() == this) return;
    removeChild(getShownItem(), false);
    addChild(item, 0, shownItemTag);
    const Size& size = item->getContentSize();
    setContentSize(size);
    item->setPosition(size.width / 2, size.height / 2);
}

void MenuItemToggle::activate()
{
    if (_enabled && !_subItems.empty()) setSelectedIndex((_selectedIndex + 1) % unsigned(_subItems.size()));
    MenuItem::activate();
}

void MenuItemToggle::selected()
{
    MenuItem::selected();
    if (MenuItem* item = getShownItem()) item->selected();
}

void MenuItemToggle::unselected()
{
    MenuItem::unselected();
    if (MenuItem* item = getShownItem()) item->unselected();
}

void MenuItemToggle::setEnabled(bool enabled)
{
    if (enabled == _enabled) return;
    MenuItem::setEnabled(enabled);
    for (MenuItem* item : _subItems) item->setEnabled(enabled);
}

}
