#include "engine/studio/layout/WidgetClass.h"

#include "engine/math/View.h"
#include "engine/studio/layout/WidgetOptions.h"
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
using namespace cc::ui;

namespace {

int wholeNumber(float size)
{
    constexpr float limit = 1e9f;   // fits into an int
    return int(std::clamp(size, -limit, limit));
}

void applyFont(const WidgetOptions& options, Paragraph& paragraph)
{
    if (options.has("fontSize")) paragraph.setFontSize(options.integer("fontSize"));
    if (options.hasText("fontName")) paragraph.setFontName(options.text("fontName"));
}

void applyBackGround(const WidgetOptions& options, Layout& layout)
{
    layout.setBackGroundColorVector(options.point("vectorX", "vectorY"));
    layout.setBackGroundColorType(options.choice<Layout::BackGroundColorType>("colorType"));
    layout.setBackGroundColor(options.color("bgStartColorR", "bgStartColorG", "bgStartColorB"),
        options.color("bgEndColorR", "bgEndColorG", "bgEndColorB"));
    layout.setBackGroundColor(options.color("bgColorR", "bgColorG", "bgColorB"));
    layout.setBackGroundColorOpacity(options.byte("bgColorOpacity"));

    layout.setBackGroundImageScale9Enabled(options.flag("backGroundScale9Enable"));
    options.load(layout, &Layout::setBackGroundImage, "backGroundImage");
    if (layout.isBackGroundImageScale9Enabled()) layout.setBackGroundImageCapInsets(options.getCapInsets());
    if (options.form.tintsBackGrounds) layout.setBackGroundImageColor(options.color("colorR", "colorG", "colorB"));
}

// ---- image widgets

void apply(const WidgetOptions& options, Button& button)
{
    button.setScale9Enabled(options.flag("scale9Enable"));
    options.load(button, &Button::loadTextureNormal, "normal");
    options.load(button, &Button::loadTexturePressed, "pressed");
    options.load(button, &Button::loadTextureDisabled, "disabled");
    if (button.isScale9Enabled()) {
        button.setCapInsets(options.getCapInsets());
        options.applyScale9Size(button);
    }
    if (options.hasText("text")) button.setTitleText(options.text("text"));
    button.setTitleColor(options.color("textColorR", "textColorG", "textColorB", 255));
    if (options.has("fontSize")) button.setTitleFontSize(float(options.integer("fontSize")));
    if (options.hasText("fontName")) button.setTitleFontName(options.text("fontName"));
}

void apply(const WidgetOptions& options, CheckBox& box)
{
    options.load(box, &CheckBox::loadTextureBackGround, "backGroundBox");
    options.load(box, &CheckBox::loadTextureBackGroundSelected, "backGroundBoxSelected");
    options.load(box, &CheckBox::loadTextureFrontCross, "frontCross");
    options.load(box, &CheckBox::loadTextureBackGroundDisabled, "backGroundBoxDisabled");
    options.load(box, &CheckBox::loadTextureFrontCrossDisabled, "frontCrossDisabled");
    box.setSelectedState(options.flag(options.form.selectedState));
}

void apply(const WidgetOptions& options, ImageView& image)
{
    options.load(image, &ImageView::loadTexture, "fileName");
    image.setScale9Enabled(options.flag("scale9Enable"));
    if (!image.isScale9Enabled()) return;
    options.applyScale9Size(image);
    image.setCapInsets(options.getCapInsets());
}

void apply(const WidgetOptions& options, LoadingBar& bar)
{
    options.load(bar, &LoadingBar::loadTexture, "texture");
    bar.setScale9Enabled(options.flag(options.form.loadingBarScale9));
    if (bar.isScale9Enabled()) {
        bar.setCapInsets(options.getCapInsets());
        bar.setSize(options.size("width", "height"));
    }
    bar.setDirection(options.choice<LoadingBar::Direction>("direction"));
    bar.setPercent(float(options.integer("percent")));
}

void apply(const WidgetOptions& options, Slider& slider)
{
    slider.setScale9Enabled(options.flag(options.form.sliderScale9));
    if (options.has("barFileName")) {
        options.load(slider, &Slider::loadBarTexture, "barFileName");
        if (slider.isScale9Enabled()) slider.setSize({options.number("length"), slider.getContentSize().height});
    }
    options.load(slider, &Slider::loadSlidBallTextureNormal, "ballNormal");
    options.load(slider, &Slider::loadSlidBallTexturePressed, "ballPressed");
    options.load(slider, &Slider::loadSlidBallTextureDisabled, "ballDisabled");
    options.load(slider, &Slider::loadProgressBarTexture, options.form.sliderProgress);
    slider.setPercent(options.integer("percent"));
}

// ---- text widgets

void apply(const WidgetOptions& options, Text& label)
{
    label.setTouchScaleChangeEnabled(options.flag("touchScaleEnable"));
    applyFont(options, label);   // first, so that the text is laid out once
    label.setString(options.text("text"));
    if (options.has("areaWidth", "areaHeight")) label.setTextAreaSize(options.size("areaWidth", "areaHeight"));
    if (options.has("hAlignment")) label.setTextHorizontalAlignment(options.choice<TextHAlignment>("hAlignment"));
    if (options.has("vAlignment")) label.setTextVerticalAlignment(options.choice<TextVAlignment>("vAlignment"));
}

void apply(const WidgetOptions& options, TextAtlas& label)
{
    if (!options.has("stringValue", "charMapFile", "itemWidth", "itemHeight", "startCharMap")) return;
    const std::string file = options.getFile("charMapFile");
    if (file.empty()) return;
    const float scale = options.form.measuresLettersInPixels ? View::scale : 1;
    label.setProperty(options.text("stringValue"), withoutParentStep(file),
        wholeNumber(options.integer("itemWidth") / scale), wholeNumber(options.integer("itemHeight") / scale),
        options.text("startCharMap"));
}

void apply(const WidgetOptions& options, TextBMFont& label)
{
    label.setFntFile(options.getFile("fileName"));
    label.setString(options.text("text"));
}

void apply(const WidgetOptions& options, TextField& field)
{
    applyFont(options, field);
    if (options.hasText("placeHolder")) field.setPlaceHolder(options.text("placeHolder"));
    field.setText(options.text("text"));
    if (options.has("touchSizeWidth", "touchSizeHeight"))
        field.setTouchSize(options.size("touchSizeWidth", "touchSizeHeight"));
    field.setMaxLengthEnabled(options.flag("maxLengthEnable"));
    if (field.isMaxLengthEnabled()) field.setMaxLength(options.integer("maxLength"));
    field.setPasswordEnabled(options.flag("passwordEnable"));
    if (field.isPasswordEnabled() && options.hasText("passwordStyleText"))
        field.setPasswordStyleText(options.text("passwordStyleText"));
}

// ---- containers

void apply(const WidgetOptions& options, Layout& layout)
{
    layout.setClippingEnabled(options.flag("clipAble"));
    applyBackGround(options, layout);
    const bool arrangesItself = dynamic_cast<ListView*>(&layout);
    if (options.form.hasRelativeSizes && !arrangesItself)
        layout.setLayoutType(options.choice<Layout::Type>("layoutType"));
}

void apply(const WidgetOptions& options, ScrollView& view)
{
    apply(options, static_cast<Layout&>(view));
    if (options.form.alwaysClipsScrolls) view.setClippingEnabled(true);
    view.setInnerContainerSize(options.size("innerWidth", "innerHeight"));
    view.setDirection(options.choice<ScrollView::Direction>("direction"));
    view.setBounceEnabled(options.flag("bounceEnable"));
}

void apply(const WidgetOptions& options, ListView& list)
{
    apply(options, static_cast<ScrollView&>(list));
    list.setGravity(options.choice<ListView::Gravity>("gravity"));
    list.setItemsMargin(options.number("itemMargin"));
}

template<class T> constexpr WidgetClass row(const char* name, std::array<std::string_view, 2> olderNames = {})
{
    return {name, olderNames, []() -> Ref* { return T::create(); },
        [](const Widget& widget) { return dynamic_cast<const T*>(&widget) != nullptr; },
        [](const WidgetOptions& options, Widget& widget) { apply(options, static_cast<T&>(widget)); }};
}

/// Derived classes come before their bases, because WidgetClass::of returns the first match.
constexpr WidgetClass classes[] = {
    row<Button>("Button", {"Button", "TextButton"}),
    row<CheckBox>("CheckBox", {"CheckBox"}),
    row<ImageView>("ImageView", {"ImageView"}),
    row<LoadingBar>("LoadingBar", {"LoadingBar"}),
    row<Slider>("Slider", {"Slider"}),
    row<Text>("Text", {"Label", "TextArea"}),
    row<TextAtlas>("TextAtlas", {"LabelAtlas"}),
    row<TextBMFont>("TextBMFont", {"LabelBMFont"}),
    row<TextField>("TextField", {"TextField"}),
    row<PageView>("PageView"),
    row<ListView>("ListView"),
    row<ScrollView>("ScrollView", {"ScrollView", "DragPanel"}),
    row<Layout>("Layout", {"Panel"}),
};

}

std::span<const WidgetClass> WidgetClass::all() { return classes; }

const WidgetClass* WidgetClass::of(const Widget& widget)
{
    const auto* found = std::ranges::find_if(classes, [&](auto& row) { return row.fits(widget); });
    return found == std::end(classes) ? nullptr : found;
}

const WidgetClass* WidgetClass::findByOlderName(std::string_view name)
{
    const auto* found = std::ranges::find_if(
        classes, [&](auto& row) { return !name.empty() && std::ranges::count(row.olderNames, name) > 0; });
    return found == std::end(classes) ? nullptr : found;
}

}
