#include "engine/studio/layout/WidgetPropertiesReader.h"

#include "engine/base/Log.h"
#include "engine/math/View.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/studio/animation/ActionManagerEx.h"
#include "engine/studio/layout/GUIReader.h"
#include "engine/studio/layout/ObjectFactory.h"
#include "engine/studio/layout/WidgetClass.h"
#include "engine/studio/layout/WidgetOptions.h"
#include "engine/studio/layout/WidgetReader.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"

namespace ccs {

using namespace cc;

namespace {

/// Reads a widget whose class has no reader of its own. The options of its base class are read as usual. Its additional
/// options are a JSON text.
void readCustomWidget(const std::string& className, ui::Widget* widget, Json options)
{
    WidgetReader::getInstance()->setPropsFromJsonDictionary(widget, options);
    const auto callback = GUIReader::getInstance()->getParseCallBack(className);
    if (!callback) return;
    JsonDocument customOptions;
    if (const std::string text = options.text("customProperty"); !text.empty())
        customOptions = parseJson(text, "customProperty of a " + className);
    callback(className, widget, customOptions);
}

/// If the parent isn't a Layout, the editor measures positions from its anchor point, but the engine measures them from
/// its lower left corner.
void moveByAnchorOf(const ui::Widget& parent, ui::Widget& child)
{
    if (child.getPositionType() == ui::Widget::PositionType::PERCENT)
        child.setPositionPercent(child.getPositionPercent() + parent.getAnchorPoint());
    child.setPosition(child.getPosition() + parent.getAnchorPointInPoints());
}

}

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

ui::Widget* WidgetPropertiesReader0250::createAlone(const std::string& className, Json options) const
{
    const WidgetClass* widgetClass = WidgetClass::findByOlderName(className);
    if (!widgetClass) return nullptr;
    auto* widget = static_cast<ui::Widget*>(widgetClass->create());
    WidgetOptions(options, WidgetOptions::older, _directory).applyTo(*widget);
    return widget;
}

ui::Widget* WidgetPropertiesReader0300::createAlone(const std::string& className, Json options) const
{
    auto* factory = ObjectFactory::getInstance();
    ui::Widget* widget = factory->createGUI(className);
    if (!widget) return nullptr;
    auto* reader = factory->createWidgetReaderProtocol(ObjectFactory::getWidgetClassName(className) + "Reader");
    if (reader) reader->setPropsFromJsonDictionary(widget, options);
    else readCustomWidget(className, widget, options);
    return widget;
}

void WidgetPropertiesReader0300::attach(ui::Widget& parent, ui::Widget& child) const
{
    if (auto* pageView = dynamic_cast<ui::PageView*>(&parent)) {
        if (auto* page = dynamic_cast<ui::Layout*>(&child)) pageView->addPage(page);
        return;
    }
    if (auto* list = dynamic_cast<ui::ListView*>(&parent)) return list->pushBackCustomItem(&child);
    if (!dynamic_cast<ui::Layout*>(&parent)) moveByAnchorOf(parent, child);
    parent.addChild(&child);
}

}
