#include "engine/studio/layout/WidgetPropertiesReader.h"

#include "engine/2d/sprite/SpriteFrameCache.h"
#include "engine/director/Director.h"
#include "engine/studio/animation/ActionManagerEx.h"
#include "engine/studio/layout/GUIReader.h"
#include "engine/ui/layout/Layout.h"

namespace ccs {

using namespace cc;

ui::Widget* WidgetPropertiesReader::createWidget(Fields document, const std::string& fileName) const
{
    for (const Json& sheet : document.list("textures"))
        if (sheet.IsString()) SpriteFrameCache::getInstance()->addSpriteFramesWithFile(getSheetPath(sheet.GetString()));

    const Size designSize = document.size("designWidth", "designHeight");
    const bool hasSize = designSize.width > 0 && designSize.height > 0;
    GUIReader::getInstance()->storeFileDesignSize(
        fileName, hasSize ? designSize : Director::getInstance()->getWinSize());

    ui::Widget* root = widgetFromJsonDictionary(document.object("widgetTree"));
    if (dynamic_cast<ui::Layout*>(root) && root->getContentSize() == Size::ZERO) root->setSize(designSize);
    ActionManagerEx::getInstance()->initWithDictionary(fileName, document.object("animation"), root);
    return root;
}

ui::Widget* WidgetPropertiesReader::widgetFromJsonDictionary(Fields node) const
{
    ui::Widget* widget = createAlone(node.text("classname"), node.object("options"));
    if (!widget) return nullptr;
    for (Fields childNode : node.list("children"))
        if (ui::Widget* child = widgetFromJsonDictionary(childNode)) attach(*widget, *child);
    return widget;
}

}
