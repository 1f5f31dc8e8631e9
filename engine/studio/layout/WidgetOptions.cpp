#include "engine/studio/layout/WidgetOptions.h"

#include "engine/director/Director.h"
#include "engine/file/FileUtils.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Slider.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/text/TextAtlas.h"
#include "engine/ui/text/TextBMFont.h"
#include "engine/ui/text/TextField.h"

namespace ccs {

using namespace cc;
using namespace cc::ui;

namespace {

LayoutParameter* createLayoutParameter(Json fields)
{
    switch (fields.choice<LayoutParameter::Type>("type")) {
    case LayoutParameter::Type::LINEAR: {
        auto* parameter = LinearLayoutParameter::create();
        parameter->setGravity(fields.choice<LinearLayoutParameter::LinearGravity>("gravity"));
        return parameter;
    }
    case LayoutParameter::Type::RELATIVE: {
        auto* parameter = RelativeLayoutParameter::create();
        parameter->setRelativeName(fields.text("relativeName"));
        parameter->setRelativeToWidgetName(fields.text("relativeToName"));
        parameter->setAlign(fields.choice<RelativeLayoutParameter::RelativeAlign>("align"));
        return parameter;
    }
    default: return nullptr;
    }
}

void applyLayoutParameter(Widget& widget, Json fields)
{
    LayoutParameter* parameter = createLayoutParameter(fields);
    if (!parameter) return;
    parameter->setMargin({.left = fields.number("marginLeft"),
        .top = fields.number("marginTop"),
        .right = fields.number("marginRight"),
        .bottom = fields.number("marginDown")});
    widget.setLayoutParameter(parameter);
}

int toPoints(int pixels)
{
    constexpr float limit = 1e9f;   // still an int
    return int(std::clamp(pixels / Director::getInstance()->getContentScaleFactor(), -limit, limit));
}

}

WidgetOptions::WidgetOptions(const Json& options, Form form, std::string directory)
    : Json(options), _isNewer(form == Form::NEWER), _directory(std::move(directory))
{}

void WidgetOptions::applyCommon(Widget& widget) const
{
    if (has("ignoreSize")) widget.ignoreContentAdaptWithSize(flag("ignoreSize"));
    if (_isNewer) applyPercents(widget);
    widget.setSize(_isNewer && flag("adaptScreen") ? Director::getInstance()->getWinSize() : size("width", "height"));
    widget.setTag(integer("tag"));
    widget.setActionTag(integer("actiontag"));
    widget.setTouchEnabled(flag("touchAble"));
    widget.setName(text("name", "default"));
    widget.setPosition(point("x", "y"));
    widget.setScaleX(number("scaleX", widget.getScaleX()));
    widget.setScaleY(number("scaleY", widget.getScaleY()));
    if (has("rotation")) widget.setRotation(number("rotation"));
    if (has("visible")) widget.setVisible(flag("visible"));
    widget.setLocalZOrder(integer("ZOrder"));
    if (_isNewer) applyLayoutParameter(widget, at("layoutParameter"));
}

void WidgetOptions::applyPercents(Widget& widget) const
{
    widget.setSizeType(choice<Widget::SizeType>("sizeType"));
    widget.setPositionType(choice<Widget::PositionType>("positionType"));
    widget.setSizePercent(point("sizePercentX", "sizePercentY"));
    widget.setPositionPercent(point("positionPercentX", "positionPercentY"));
}

void WidgetOptions::applyLooks(Widget& widget) const
{
    widget.setOpacity(byte("opacity", widget.getOpacity()));
    widget.setColor(color("colorR", "colorG", "colorB", 255));
    const Vec2 anchor = widget.getAnchorPoint();
    widget.setAnchorPoint({number("anchorPointX", anchor.x), number("anchorPointY", anchor.y)});
    widget.setFlippedX(flag("flipX"));
    widget.setFlippedY(flag("flipY"));
}

// ---- widgets of pictures

void WidgetOptions::applyOwn(Button& button) const
{
    button.setScale9Enabled(flag("scale9Enable"));
    load(button, &Button::loadTextureNormal, "normal");
    load(button, &Button::loadTexturePressed, "pressed");
    load(button, &Button::loadTextureDisabled, "disabled");
    if (button.isScale9Enabled()) {
        button.setCapInsets(getCapInsets());
        applyScale9Size(button);
    }
    if (hasText("text")) button.setTitleText(text("text"));
    button.setTitleColor(color("textColorR", "textColorG", "textColorB", 255));
    if (has("fontSize")) button.setTitleFontSize(float(integer("fontSize")));
    if (hasText("fontName")) button.setTitleFontName(text("fontName"));
}

void WidgetOptions::applyOwn(CheckBox& box) const
{
    load(box, &CheckBox::loadTextureBackGround, "backGroundBox");
    load(box, &CheckBox::loadTextureBackGroundSelected, "backGroundBoxSelected");
    load(box, &CheckBox::loadTextureFrontCross, "frontCross");
    load(box, &CheckBox::loadTextureBackGroundDisabled, "backGroundBoxDisabled");
    load(box, &CheckBox::loadTextureFrontCrossDisabled, "frontCrossDisabled");
    if (!_isNewer) box.setSelectedState(flag("selectedState"));   // games count on the boxes of newer files to be empty
}

void WidgetOptions::applyOwn(ImageView& image) const
{
    load(image, &ImageView::loadTexture, "fileName");
    image.setScale9Enabled(flag("scale9Enable"));
    if (!image.isScale9Enabled()) return;
    applyScale9Size(image);
    image.setCapInsets(getCapInsets());
}

void WidgetOptions::applyOwn(LoadingBar& bar) const
{
    load(bar, &LoadingBar::loadTexture, "texture");
    bar.setScale9Enabled(_isNewer && flag("scale9Enable"));
    if (bar.isScale9Enabled()) {
        bar.setCapInsets(getCapInsets());
        bar.setSize(size("width", "height"));
    }
    bar.setDirection(choice<LoadingBar::Direction>("direction"));
    bar.setPercent(float(integer("percent")));
}

void WidgetOptions::applyOwn(Slider& slider) const
{
    slider.setScale9Enabled(flag(_isNewer ? "scale9Enable" : "barTextureScale9Enable"));
    if (has("barFileName")) {
        load(slider, &Slider::loadBarTexture, "barFileName");
        if (slider.isScale9Enabled()) slider.setSize({number("length"), slider.getContentSize().height});
    }
    load(slider, &Slider::loadSlidBallTextureNormal, "ballNormal");
    load(slider, &Slider::loadSlidBallTexturePressed, "ballPressed");
    load(slider, &Slider::loadSlidBallTextureDisabled, "ballDisabled");
    load(slider, &Slider::loadProgressBarTexture, _isNewer ? "progressBar" : "progressBarFileName");
    slider.setPercent(integer("percent"));
}

// ---- widgets of text

void WidgetOptions::applyOwn(Text& label) const
{
    label.setTouchScaleChangeEnabled(flag("touchScaleEnable"));
    applyFont(label);   // first, so that the text is laid out once
    label.setString(text("text"));
    if (has("areaWidth", "areaHeight")) label.setTextAreaSize(size("areaWidth", "areaHeight"));
    if (has("hAlignment")) label.setTextHorizontalAlignment(choice<TextHAlignment>("hAlignment"));
    if (has("vAlignment")) label.setTextVerticalAlignment(choice<TextVAlignment>("vAlignment"));
}

void WidgetOptions::applyOwn(TextAtlas& label) const
{
    if (!has("stringValue", "charMapFile", "itemWidth", "itemHeight", "startCharMap")) return;
    const std::string file = getFile("charMapFile");
    if (file.empty()) return;
    const auto itemSize = [&](Key key) { return _isNewer ? integer(key) : toPoints(integer(key)); };
    label.setProperty(text("stringValue"), _isNewer ? withoutParentStep(file) : file, itemSize("itemWidth"),
        itemSize("itemHeight"), text("startCharMap"));
}

void WidgetOptions::applyOwn(TextBMFont& label) const
{
    label.setFntFile(getFile("fileName"));
    label.setString(text("text"));
}

void WidgetOptions::applyOwn(TextField& field) const
{
    applyFont(field);
    if (hasText("placeHolder")) field.setPlaceHolder(text("placeHolder"));
    field.setText(text("text"));
    if (has("touchSizeWidth", "touchSizeHeight")) field.setTouchSize(size("touchSizeWidth", "touchSizeHeight"));
    field.setMaxLengthEnabled(flag("maxLengthEnable"));
    if (field.isMaxLengthEnabled()) field.setMaxLength(integer("maxLength"));
    field.setPasswordEnabled(flag("passwordEnable"));
    if (field.isPasswordEnabled() && hasText("passwordStyleText"))
        field.setPasswordStyleText(text("passwordStyleText"));
}

// ---- containers

void WidgetOptions::applyOwn(Layout& layout) const
{
    if (_isNewer || !dynamic_cast<ScrollView*>(&layout)) layout.setClippingEnabled(flag("clipAble"));
    applyBackGround(layout);
    if (_isNewer) layout.setLayoutType(choice<Layout::Type>("layoutType"));
}

void WidgetOptions::applyOwn(ScrollView& view) const
{
    applyOwn(static_cast<Layout&>(view));
    view.setInnerContainerSize(size("innerWidth", "innerHeight"));
    view.setDirection(choice<ScrollView::Direction>("direction"));
    view.setBounceEnabled(flag("bounceEnable"));
}

void WidgetOptions::applyOwn(ListView& list) const
{
    applyOwn(static_cast<ScrollView&>(list));
    list.setGravity(choice<ListView::Gravity>("gravity"));
    list.setItemsMargin(number("itemMargin"));
}

// ---- what several of them have

void WidgetOptions::applyFont(Paragraph& paragraph) const
{
    if (has("fontSize")) paragraph.setFontSize(integer("fontSize"));
    if (hasText("fontName")) paragraph.setFontName(text("fontName"));
}

void WidgetOptions::applyBackGround(Layout& layout) const
{
    layout.setBackGroundColorVector(point("vectorX", "vectorY"));
    layout.setBackGroundColorType(choice<Layout::BackGroundColorType>("colorType"));
    layout.setBackGroundColor(
        color("bgStartColorR", "bgStartColorG", "bgStartColorB"), color("bgEndColorR", "bgEndColorG", "bgEndColorB"));
    layout.setBackGroundColor(color("bgColorR", "bgColorG", "bgColorB"));
    layout.setBackGroundColorOpacity(byte("bgColorOpacity"));

    layout.setBackGroundImageScale9Enabled(flag("backGroundScale9Enable"));
    load(layout, &Layout::setBackGroundImage, "backGroundImage");
    if (layout.isBackGroundImageScale9Enabled()) layout.setBackGroundImageCapInsets(getCapInsets());
    if (_isNewer) layout.setBackGroundImageColor(color("colorR", "colorG", "colorB"));
}

void WidgetOptions::applyScale9Size(Widget& widget) const
{
    if (has("scale9Width", "scale9Height")) widget.setSize(size("scale9Width", "scale9Height"));
}

Rect WidgetOptions::getCapInsets() const
{
    return {point("capInsetsX", "capInsetsY"), size("capInsetsWidth", "capInsetsHeight")};
}

// ---- files and frames

WidgetOptions::Resource WidgetOptions::getResource(const std::string& key) const
{
    const Json data = at((key + "Data").c_str());
    const std::string name = _isNewer ? data.text("path") : text(key.c_str());
    const auto type = _isNewer ? data.choice<TextureResType>("resourceType") : TextureResType(flag("useMergedTexture"));
    if (type == TextureResType::PLIST) return {name, type};
    return {type == TextureResType::LOCAL && !name.empty() ? _directory + name : "", type};
}

std::string WidgetOptions::getFile(const std::string& key) const
{
    if (_isNewer) {
        const auto [path, type] = getResource(key);
        return type == TextureResType::LOCAL ? path : "";
    }
    const std::string name = text(key.c_str());   // whatever "useMergedTexture" says
    return name.empty() ? "" : _directory + name;
}

template<class T, class Load> void WidgetOptions::load(T& widget, Load loadTexture, const std::string& key) const
{
    const auto [path, type] = getResource(key);
    (widget.*loadTexture)(path, type);
}

std::string withoutParentStep(const std::string& path)
{
    const auto dots = path.rfind("..");
    if (dots == path.npos) return path;
    const auto slash = dots < 2 ? path.npos : path.rfind('/', dots - 2);
    const std::string shorter = path.substr(0, slash == path.npos ? 0 : slash) + path.substr(dots + 2);
    // Of "../../" the second step would swallow the first, and two dots may be part of a name.
    return FileUtils::getInstance()->isFileExist(shorter) ? shorter : path;
}

}
