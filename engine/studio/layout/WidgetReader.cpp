#include "engine/studio/layout/WidgetReader.h"

#include "engine/studio/layout/GUIReader.h"
#include "engine/studio/layout/ObjectFactory.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Slider.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/text/TextAtlas.h"
#include "engine/ui/text/TextBMFont.h"
#include "engine/ui/text/TextField.h"

namespace ccs {

using namespace cc;

namespace {

struct Row {
    const char* name;
    ObjectFactory::Creator getReader;
    bool (*fits)(const ui::Widget*);
};

template<class T> constexpr Row readerOf(const char* name)
{
    return {name, []() -> Ref* { return ReaderOf<T>::getInstance(); },
        [](const ui::Widget* widget) { return dynamic_cast<const T*>(widget) != nullptr; }};
}

/// A class stands before its base.
constexpr Row readers[] = {
    readerOf<ui::Button>("ButtonReader"),
    readerOf<ui::CheckBox>("CheckBoxReader"),
    readerOf<ui::ImageView>("ImageViewReader"),
    readerOf<ui::LoadingBar>("LoadingBarReader"),
    readerOf<ui::Slider>("SliderReader"),
    readerOf<ui::Text>("TextReader"),
    readerOf<ui::TextAtlas>("TextAtlasReader"),
    readerOf<ui::TextBMFont>("TextBMFontReader"),
    readerOf<ui::TextField>("TextFieldReader"),
    readerOf<ui::PageView>("PageViewReader"),
    readerOf<ui::ListView>("ListViewReader"),
    readerOf<ui::ScrollView>("ScrollViewReader"),
    readerOf<ui::Layout>("LayoutReader"),
};

}

WidgetReader* WidgetReader::getInstance()
{
    static WidgetReader reader;
    return &reader;
}

void WidgetReader::registerAll()
{
    auto* factory = ObjectFactory::getInstance();
    factory->registerType({"WidgetReader", []() -> Ref* { return getInstance(); }});
    for (const Row& row : readers) factory->registerType({row.name, row.getReader});
}

WidgetReader* WidgetReader::getReaderFor(const ui::Widget* widget)
{
    for (const Row& row : readers)
        if (row.fits(widget)) return static_cast<WidgetReader*>(row.getReader());
    return getInstance();
}

void WidgetReader::setPropsFromJsonDictionary(ui::Widget* widget, const Json& options)
{
    read(options).applyCommon(*widget);
}

WidgetOptions WidgetReader::read(const Json& options)
{
    return {options, WidgetOptions::Form::NEWER, GUIReader::getInstance()->getFilePath()};
}

}
