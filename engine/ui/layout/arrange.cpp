#include "engine/ui/layout/arrange.h"

#include <vector>

namespace cc::ui {

namespace {

using Gravity = LinearLayoutParameter::LinearGravity;

/// The position of a widget relative to a range on one axis. BEGIN, MIDDLE and END are inside of the range.
enum class Side { BEGIN, MIDDLE, END, BEFORE, AFTER };

float positionAlong(Side side, float begin, float end, float length)
{
    switch (side) {
    case Side::BEGIN: return begin;
    case Side::MIDDLE: return (begin + end - length) / 2;
    case Side::END: return end - length;
    case Side::BEFORE: return begin - length;
    case Side::AFTER: return end;
    }
    return 0;
}

/// The margin moves a widget away from the edge that it is aligned to.
float marginAlong(Side side, float atBegin, float atEnd)
{
    if (side == Side::MIDDLE) return 0;
    return side == Side::BEGIN || side == Side::AFTER ? atBegin : -atEnd;
}

void setCorner(Widget& widget, float left, float bottom)
{
    const auto [width, height] = widget.getSize();
    const Vec2& anchor = widget.getAnchorPoint();
    widget.setPosition({left + anchor.x * width, bottom + anchor.y * height});
}

/// Calls the function for each widget that has this type of layout parameter.
template<class Parameter, class Function> void forEach(std::span<Node* const> children, Function function)
{
    for (Node* child : children) {
        auto* widget = dynamic_cast<Widget*>(child);
        auto* parameter = widget ? widget->findLayoutParameter<Parameter>() : nullptr;
        if (parameter) function(*widget, *parameter);
    }
}

}

// ---- rows and columns

void arrangeVertically(const Size& layoutSize, std::span<Node* const> children)
{
    float top = layoutSize.height;
    forEach<LinearLayoutParameter>(children, [&](Widget& widget, const LinearLayoutParameter& parameter) {
        const Margin& margin = parameter.getMargin();
        const auto side = parameter.getGravity() == Gravity::RIGHT               ? Side::END
                          : parameter.getGravity() == Gravity::CENTER_HORIZONTAL ? Side::MIDDLE
                                                                                 : Side::BEGIN;
        const float left = positionAlong(side, 0, layoutSize.width, widget.getSize().width) + margin.left;
        const float bottom = top - margin.top - widget.getSize().height;
        setCorner(widget, left, bottom);
        top = bottom - margin.bottom;
    });
}

void arrangeHorizontally(const Size& layoutSize, std::span<Node* const> children)
{
    float left = 0;
    forEach<LinearLayoutParameter>(children, [&](Widget& widget, const LinearLayoutParameter& parameter) {
        const Margin& margin = parameter.getMargin();
        const auto side = parameter.getGravity() == Gravity::BOTTOM            ? Side::BEGIN
                          : parameter.getGravity() == Gravity::CENTER_VERTICAL ? Side::MIDDLE
                                                                               : Side::END;
        left += margin.left;
        setCorner(widget, left, positionAlong(side, 0, layoutSize.height, widget.getSize().height) - margin.top);
        left += widget.getSize().width + margin.right;
    });
}

// ---- relative to the parent or to a sibling

namespace {

constexpr Side begin = Side::BEGIN, middle = Side::MIDDLE, end = Side::END, before = Side::BEFORE, after = Side::AFTER;
constexpr struct {
    Side x, y;
} sides[] = {                                                // by RelativeAlign
    {begin, end}, {begin, end}, {middle, end}, {end, end},   // top of the parent
    {begin, middle}, {middle, middle}, {end, middle},        // middle of the parent
    {begin, begin}, {middle, begin}, {end, begin},           // bottom of the parent
    {begin, after}, {middle, after}, {end, after},           // above a sibling
    {before, end}, {before, middle}, {before, begin},        // left of a sibling
    {after, end}, {after, middle}, {after, begin},           // right of a sibling
    {begin, before}, {middle, before}, {end, before}};       // below a sibling
constexpr int firstBesideSibling = int(RelativeLayoutParameter::RelativeAlign::LOCATION_ABOVE_LEFTALIGN);

struct Entry {
    Widget* widget;
    const RelativeLayoutParameter* parameter;
    bool isPositioned = false;
};

void positionWidget(const Entry& entry, const Entry* sibling, const Size& layoutSize)
{
    const auto& [widget, parameter, isPositioned] = entry;
    const auto align = unsigned(parameter->getAlign());
    if (align >= std::size(sides)) return widget->setPosition(Vec2::ZERO);
    const auto [x, y] = sides[align];
    const Margin& margin = parameter->getMargin();
    const Vec2 shift(marginAlong(x, margin.left, margin.right), marginAlong(y, margin.bottom, margin.top));

    Rect box(Vec2::ZERO, layoutSize);
    if (int(align) >= firstBesideSibling) {
        if (!sibling) return widget->setPosition(shift);
        box = {{sibling->widget->getLeftInParent(), sibling->widget->getBottomInParent()}, sibling->widget->getSize()};
    }
    setCorner(*widget, positionAlong(x, box.getMinX(), box.getMaxX(), widget->getSize().width) + shift.x,
        positionAlong(y, box.getMinY(), box.getMaxY(), widget->getSize().height) + shift.y);
}

}

void arrangeRelatively(const Size& layoutSize, std::span<Node* const> children)
{
    std::vector<Entry> entries;
    forEach<RelativeLayoutParameter>(children, [&](Widget& widget, const RelativeLayoutParameter& parameter) {
        entries.push_back({&widget, &parameter});
    });
    const auto findSibling = [&](const Entry& entry) -> const Entry* {
        const auto& name = entry.parameter->getRelativeToWidgetName();
        if (name.empty() || int(entry.parameter->getAlign()) < firstBesideSibling) return nullptr;
        const auto found =
            std::ranges::find_if(entries, [&](const Entry& e) { return e.parameter->getRelativeName() == name; });
        return found == entries.end() ? nullptr : &*found;
    };

    // Position a widget after the sibling that it is aligned to. In a cycle, use the siblings' current positions.
    for (bool isStuck = false; std::ranges::any_of(entries, [](const Entry& e) { return !e.isPositioned; });) {
        bool progress = false;
        for (Entry& entry : entries) {
            if (entry.isPositioned) continue;
            const Entry* sibling = findSibling(entry);
            if (sibling && !sibling->isPositioned && !isStuck) continue;
            positionWidget(entry, sibling, layoutSize);
            entry.isPositioned = progress = true;
        }
        isStuck = !progress;
    }
}

}
