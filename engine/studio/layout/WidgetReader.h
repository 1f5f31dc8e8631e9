#pragma once

#include "engine/base/Permanent.h"
#include "engine/base/Ref.h"
#include "engine/studio/layout/WidgetReaderProtocol.h"

namespace ccs {

/// Reads the options of a widget in the newer format: all that its nearest standard class has.
class WidgetReader : public cc::Ref, public cc::Permanent<WidgetReader>, public WidgetReaderProtocol {
public:
    static void registerAll();   // registers the reader in the ObjectFactory, under the name of each class

    void setPropsFromJsonDictionary(cc::ui::Widget* widget, const cc::Json& options) override;
};

// Base classes for the readers of a game's own widget classes.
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
