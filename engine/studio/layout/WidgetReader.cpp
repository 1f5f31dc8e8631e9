#include "engine/studio/layout/WidgetReader.h"

#include "engine/studio/layout/GUIReader.h"
#include "engine/studio/layout/ObjectFactory.h"
#include "engine/studio/layout/WidgetClass.h"
#include "engine/studio/layout/WidgetOptions.h"

namespace ccs {

using namespace cc;

void WidgetReader::registerAll()
{
    const auto getReader = []() -> Ref* { return getInstance(); };
    ObjectFactory::getInstance()->registerType({"WidgetReader", getReader});
    for (const WidgetClass& widgetClass : WidgetClass::all())
        ObjectFactory::getInstance()->registerType({std::string(widgetClass.name) + "Reader", getReader});
}

void WidgetReader::setPropsFromJsonDictionary(ui::Widget* widget, const Json& options)
{
    WidgetOptions(options, WidgetOptions::newer, GUIReader::getInstance()->getFilePath()).applyTo(*widget);
}

}
