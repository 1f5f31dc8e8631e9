#include "engine/studio/layout/WidgetPropertiesReader0250.h"

#include "engine/studio/layout/ObjectFactory.h"
#include "engine/studio/layout/WidgetClass.h"
#include "engine/studio/layout/WidgetOptions.h"

namespace ccs {

using namespace cc;

ui::Widget* WidgetPropertiesReader0250::createAlone(const std::string& className, Json options) const
{
    const WidgetClass* widgetClass = WidgetClass::findByOlderName(className);
    if (!widgetClass) return nullptr;
    auto* widget = static_cast<ui::Widget*>(widgetClass->create());
    WidgetOptions(options, WidgetOptions::older, _directory).applyTo(*widget);
    return widget;
}

}
