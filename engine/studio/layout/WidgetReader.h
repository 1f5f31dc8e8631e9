#pragma once

#include "engine/base/Ref.h"
#include "engine/studio/layout/WidgetReaderProtocol.h"

namespace ccs {

/// Reads the options of the newer form: all that the nearest standard class of a widget knows.
class WidgetReader : public cc::Ref, public WidgetReaderProtocol {
public:
    static WidgetReader* getInstance();
    static void registerAll();   // with the ObjectFactory, under the name of each class

    void setPropsFromJsonDictionary(cc::ui::Widget* widget, const cc::Json& options) override;
};

// Names for the readers of a game's own classes to derive from.
using ButtonReader = WidgetReader;
using CheckBoxReader = WidgetReader;
using ImageViewReader = WidgetReader;
using LayoutReader = WidgetReader;
using ListViewReader = WidgetReader;
using LoadingBarReader = WidgetReader;
using PageViewReader = WidgetReader;
using ScrollViewReader = WidgetReader;
using SliderReader = WidgetReader;
using TextAtlasReader = WidgetReader;
using TextBMFontReader = WidgetReader;
using TextFieldReader = WidgetReader;
using TextReader = WidgetReader;

}
