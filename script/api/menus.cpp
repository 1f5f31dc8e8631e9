#include "engine/2d/menu/Menu.h"
#include "engine/2d/menu/MenuItemFont.h"
#include "engine/2d/menu/MenuItemImage.h"
#include "engine/2d/menu/MenuItemToggle.h"
#include "engine/base/Value.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using std::string;

namespace {

using Name = OrEmpty<string>;   // of an image
using Items = Vector<MenuItem*>;
using Counts = OneOrMore<ValueVector>;

MenuItemToggle* createToggle(const OneOrMore<Items>& items)
{
    auto* toggle = MenuItemToggle::create();
    toggle->setSubItems(items);
    toggle->setSelectedIndex(0);
    return toggle;
}

}

const Classes menus = {
    CLASS(MenuItem, Node, PLAIN(activate, selected, unselected, isSelected, isEnabled, setEnabled, rect),
        {"registerScriptTapHandler", calls<addHandler<HandlerType::MENU_CLICKED>>},
        {"unregisterScriptTapHandler", calls<removeHandler<HandlerType::MENU_CLICKED>>}),

    CLASS(MenuItemLabel, MenuItem, PLAIN(getLabel, setLabel, setString, getDisabledColor, setDisabledColor),
        STATIC(create, with<Node*>).orNil()),
    CLASS(MenuItemAtlasFont, MenuItemLabel),
    CLASS(MenuItemFont, MenuItemLabel,
        PLAIN(getFontSize, setFontSize, getFontName, setFontName, getFontSizeObj, setFontSizeObj, getFontNameObj,
            setFontNameObj),
        STATIC(create, with<string>)),

    CLASS(MenuItemSprite, MenuItem,
        PLAIN(getNormalImage, setNormalImage, getSelectedImage, setSelectedImage, getDisabledImage, setDisabledImage),
        STATIC(create, with<Node*, Node*>, with<Node*, Node*, Node*>).orNil()),
    CLASS(MenuItemImage, MenuItemSprite, PLAIN(setNormalSpriteFrame, setSelectedSpriteFrame, setDisabledSpriteFrame),
        STATIC(create, with<>, with<Name, Name>, with<Name, Name, Name>)),

    CLASS(MenuItemToggle, MenuItem, PLAIN(addSubItem, setSubItems, getSelectedIndex, setSelectedIndex, getSelectedItem),
        {"create", calls<createToggle>}),

    CLASS(Menu, Layer,
        PLAIN(isEnabled, setEnabled, alignItemsVertically, alignItemsVerticallyWithPadding, alignItemsHorizontally,
            alignItemsHorizontallyWithPadding),
        {"create", [](Rest<Items> items) { return Menu::createWithArray(items); }},
        {"alignItemsInColumns", [](Menu& self, Counts rows) { self.alignItemsInColumnsWithArray(rows); }},
        {"alignItemsInRows", [](Menu& self, Counts columns) { self.alignItemsInRowsWithArray(columns); }}),
};

}
