#include "engine/studio/layout/WidgetPropertiesReader.h"

#include "engine/base/Log.h"
#include "engine/math/View.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/studio/animation/ActionManagerEx.h"
#include "engine/studio/layout/GUIReader.h"
#include "engine/studio/layout/WidgetOptions.h"
#include "engine/ui/layout/Layout.h"

namespace ccs {

using namespace cc;

ui::Widget* WidgetPropertiesReader::createWidget(Json document, const std::string& fileName) const
{
    for (Json sheet : document.list("textures"))
        if (sheet.isText())
            SpriteFrameCache::getInstance()->addSpriteFramesWithFile(
                withoutParentStep(_directory + std::string(sheet.asText())));

    const Size designSize = document.size("designWidth", "designHeight");
    const bool hasSize = designSize.width > 0 && designSize.height > 0;
    GUIReader::getInstance()->storeFileDesignSize(fileName, hasSize ? designSize : View::size);

    ui::Widget* root = widgetFromJsonDictionary(document.at("widgetTree"));
    if (document && !root) log("%s: not a layout, because its \"widgetTree\" isn't a known widget", fileName.c_str());
    if (dynamic_cast<ui::Layout*>(root) && root->getContentSize() == Size::ZERO) root->setSize(designSize);
    ActionManagerEx::getInstance()->initWithDictionary(fileName, document.at("animation"), root);
    return root;
}

ui::Widget* WidgetPropertiesReader::widgetFromJsonDictionary(Json node) const
{
    ui::Widget* widget = createAlone(node.text("classname"), node.at("options"));
    if (!widget) return nullptr;
    for (Json childNode : node.list("children")) {
        if (ui::Widget* child = widgetFromJsonDictionary(childNode)) attach(*widget, *child);
        else log("A layout contains a widget of the unknown class \"%s\"", childNode.text("classname").c_str());
    }
    return widget;
}

}
