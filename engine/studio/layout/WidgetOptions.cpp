#include "engine/studio/layout/WidgetOptions.h"

#include "engine/file/FileUtils.h"
#include "engine/math/View.h"
#include "engine/studio/layout/WidgetClass.h"
#include "engine/ui/layout/LayoutParameter.h"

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

}

const WidgetOptions::Form WidgetOptions::older{
    .findResource = [](const Json& options, const std::string& key) -> Resource {
        return {options.text(key.c_str()), TextureResType(options.flag("useMergedTexture"))};
    },
    .hasRelativeSizes = false,
    .alwaysClipsScrolls = true,
    .tintsBackGrounds = false,
    .measuresLettersInPixels = true,
    .selectedState = "selectedState",
    .loadingBarScale9 = "",
    .sliderScale9 = "barTextureScale9Enable",
    .sliderProgress = "progressBarFileName",
};

const WidgetOptions::Form WidgetOptions::newer{
    .findResource = [](const Json& options, const std::string& key) -> Resource {
        const Json data = options.at((key + "Data").c_str());
        return {data.text("path"), data.choice<TextureResType>("resourceType")};
    },
    .hasRelativeSizes = true,
    .alwaysClipsScrolls = false,
    .tintsBackGrounds = true,
    .measuresLettersInPixels = false,
    .selectedState = "",   // ignored, because games expect these boxes to be unselected at first
    .loadingBarScale9 = "scale9Enable",
    .sliderScale9 = "scale9Enable",
    .sliderProgress = "progressBar",
};

void WidgetOptions::applyTo(Widget& widget) const
{
    applyCommon(widget);
    const WidgetClass* widgetClass = WidgetClass::of(widget);
    if (!widgetClass) return;
    widgetClass->apply(*this, widget);
    applyLooks(widget);
}

std::string WidgetOptions::getFile(const std::string& key) const
{
    const std::string name = form.findResource(*this, key).path;
    return name.empty() ? "" : _directory + name;
}

void WidgetOptions::applyScale9Size(Widget& widget) const
{
    if (has("scale9Width", "scale9Height")) widget.setSize(size("scale9Width", "scale9Height"));
}

Rect WidgetOptions::getCapInsets() const
{
    return {point("capInsetsX", "capInsetsY"), size("capInsetsWidth", "capInsetsHeight")};
}

void WidgetOptions::applyCommon(Widget& widget) const
{
    if (has("ignoreSize")) widget.ignoreContentAdaptWithSize(flag("ignoreSize"));
    if (form.hasRelativeSizes) applyPercents(widget);
    widget.setSize(form.hasRelativeSizes && flag("adaptScreen") ? View::size : size("width", "height"));
    widget.setTag(integer("tag"));
    widget.setActionTag(integer("actiontag"));
    // Call the base function: a list without touches must still scroll when its buttons are dragged.
    widget.Widget::setTouchEnabled(flag("touchAble"));
    widget.setName(text("name", "default"));
    widget.setPosition(point("x", "y"));
    widget.setScaleX(number("scaleX", widget.getScaleX()));
    widget.setScaleY(number("scaleY", widget.getScaleY()));
    if (has("rotation")) widget.setRotation(number("rotation"));
    if (has("visible")) widget.setVisible(flag("visible"));
    widget.setLocalZOrder(integer("ZOrder"));
    if (form.hasRelativeSizes) applyLayoutParameter(widget, at("layoutParameter"));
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

WidgetOptions::Resource WidgetOptions::getResource(const std::string& key) const
{
    const auto [name, type] = form.findResource(*this, key);
    if (type == TextureResType::PLIST) return {name, type};
    return {type == TextureResType::LOCAL ? getFile(key) : "", type};
}

std::string withoutParentStep(const std::string& path)
{
    const auto dots = path.rfind("..");
    if (dots == path.npos) return path;
    const auto slash = dots < 2 ? path.npos : path.rfind('/', dots - 2);
    const std::string shorter = path.substr(0, slash == path.npos ? 0 : slash) + path.substr(dots + 2);
    // Return the shorter path only if that file exists. In "../../", the second ".." would remove the first, and ".."
    // may also be part of a name.
    return FileUtils::getInstance()->isFileExist(shorter) ? shorter : path;
}

}
