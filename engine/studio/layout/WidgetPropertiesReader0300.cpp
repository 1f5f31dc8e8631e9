#include "engine/studio/layout/WidgetPropertiesReader0300.h"

#include "engine/studio/layout/GUIReader.h"
#include "engine/studio/layout/ObjectFactory.h"
#include "engine/studio/layout/WidgetReader.h"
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
