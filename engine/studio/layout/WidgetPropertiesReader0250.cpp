#include "engine/studio/layout/WidgetPropertiesReader0250.h"

#include "engine/studio/layout/WidgetOptions.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Slider.h"
#include "engine/ui/scroll/ScrollView.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/text/TextAtlas.h"
#include "engine/ui/text/TextBMFont.h"
#include "engine/ui/text/TextField.h"

namespace ccs {

using namespace cc;

namespace {

template<class T> ui::Widget* make(const WidgetOptions& options)
{
    T* widget = T::create();
    options.applyTo(*widget);
    return widget;
}

constexpr std::pair<std::string_view, ui::Widget* (*)(const WidgetOptions&)> classes[] = {
    {"Button", make<ui::Button>},
    {"TextButton", make<ui::Button>},
    {"CheckBox", make<ui::CheckBox>},
    {"ImageView", make<ui::ImageView>},
    {"LoadingBar", make<ui::LoadingBar>},
    {"Slider", make<ui::Slider>},
    {"Label", make<ui::Text>},
    {"TextArea", make<ui::Text>},
    {"LabelAtlas", make<ui::TextAtlas>},
    {"LabelBMFont", make<ui::TextBMFont>},
    {"TextField", make<ui::TextField>},
    {"Panel", make<ui::Layout>},
    {"ScrollView", make<ui::ScrollView>},
    {"DragPanel", make<ui::ScrollView>},
};

}

ui::Widget* WidgetPropertiesReader0250::createAlone(const std::string& className, Json options) const
{
    for (const auto& [name, create] : classes)
        if (name == className) return create({options, WidgetOptions::Form::OLDER, _directory});
    return nullptr;
}

}
