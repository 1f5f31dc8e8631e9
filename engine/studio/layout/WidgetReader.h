#pragma once

#include "engine/studio/layout/WidgetOptions.h"
#include "engine/studio/layout/WidgetReaderProtocol.h"

namespace cc::ui {
class PageView;
}

namespace ccs {

/// Reads the options of the newer form that every widget has. One reader serves all widgets of its class.
class WidgetReader : public cc::Ref, public WidgetReaderProtocol {
public:
    static WidgetReader* getInstance();
    static void registerAll();                                         // with the ObjectFactory
    static WidgetReader* getReaderFor(const cc::ui::Widget* widget);   // that of its nearest standard class

    void setPropsFromJsonDictionary(cc::ui::Widget* widget, const cc::Json& options) override;

protected:
    static WidgetOptions read(const cc::Json& options);   // of the file that the GUIReader is loading
};

/// Reads all options of a T. It leaves a widget of another class alone.
template<class T> class ReaderOf : public WidgetReader {
public:
    static ReaderOf* getInstance()
    {
        static ReaderOf reader;
        return &reader;
    }
    void setPropsFromJsonDictionary(cc::ui::Widget* widget, const cc::Json& options) override
    {
        if (auto* own = dynamic_cast<T*>(widget)) read(options).applyTo(*own);
    }
};

using ButtonReader = ReaderOf<cc::ui::Button>;
using CheckBoxReader = ReaderOf<cc::ui::CheckBox>;
using ImageViewReader = ReaderOf<cc::ui::ImageView>;
using LayoutReader = ReaderOf<cc::ui::Layout>;
using ListViewReader = ReaderOf<cc::ui::ListView>;
using LoadingBarReader = ReaderOf<cc::ui::LoadingBar>;
using PageViewReader = ReaderOf<cc::ui::PageView>;
using ScrollViewReader = ReaderOf<cc::ui::ScrollView>;
using SliderReader = ReaderOf<cc::ui::Slider>;
using TextAtlasReader = ReaderOf<cc::ui::TextAtlas>;
using TextBMFontReader = ReaderOf<cc::ui::TextBMFont>;
using TextFieldReader = ReaderOf<cc::ui::TextField>;
using TextReader = ReaderOf<cc::ui::Text>;

}
