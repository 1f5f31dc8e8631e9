#pragma once

#include "engine/base/Ref.h"

#include <string>

namespace cc::ui {

/// Space that stays free around a widget, in points.
struct Margin {
    float left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Margin&) const = default;
};

/// Tells a layout where to put a widget. Each type of layout reads its own type of parameter.
class LayoutParameter : public Ref {
public:
    enum class Type { NONE, LINEAR, RELATIVE };

    static LayoutParameter* create() { return autoreleased<LayoutParameter>(); }
    virtual Type getLayoutType() const { return Type::NONE; }
    void setMargin(const Margin& margin) { _margin = margin; }
    const Margin& getMargin() const { return _margin; }

    LayoutParameter* clone() const;
    virtual LayoutParameter* createCloneInstance() const { return create(); }   // a new parameter of the same class
    virtual void copyProperties(const LayoutParameter* model) { *this = *model; }

private:
    Margin _margin;
};

/// The layout parameter of a widget in a row or a column.
class LinearLayoutParameter : public LayoutParameter {
public:
    static constexpr Type TYPE = Type::LINEAR;
    enum class LinearGravity { NONE, LEFT, TOP, RIGHT, BOTTOM, CENTER_VERTICAL, CENTER_HORIZONTAL };

    static LinearLayoutParameter* create() { return autoreleased<LinearLayoutParameter>(); }
    Type getLayoutType() const override { return TYPE; }
    void setGravity(LinearGravity gravity) { _gravity = gravity; }
    LinearGravity getGravity() const { return _gravity; }

    LayoutParameter* createCloneInstance() const override { return create(); }
    void copyProperties(const LayoutParameter* model) override;

private:
    LinearGravity _gravity = LinearGravity::NONE;
};

/// The layout parameter of a widget that is aligned to its parent or to a sibling.
class RelativeLayoutParameter : public LayoutParameter {
public:
    static constexpr Type TYPE = Type::RELATIVE;
    enum class RelativeAlign {
        NONE,
        PARENT_TOP_LEFT,
        PARENT_TOP_CENTER_HORIZONTAL,
        PARENT_TOP_RIGHT,
        PARENT_LEFT_CENTER_VERTICAL,
        CENTER_IN_PARENT,
        PARENT_RIGHT_CENTER_VERTICAL,
        PARENT_LEFT_BOTTOM,
        PARENT_BOTTOM_CENTER_HORIZONTAL,
        PARENT_RIGHT_BOTTOM,
        LOCATION_ABOVE_LEFTALIGN,
        LOCATION_ABOVE_CENTER,
        LOCATION_ABOVE_RIGHTALIGN,
        LOCATION_LEFT_OF_TOPALIGN,
        LOCATION_LEFT_OF_CENTER,
        LOCATION_LEFT_OF_BOTTOMALIGN,
        LOCATION_RIGHT_OF_TOPALIGN,
        LOCATION_RIGHT_OF_CENTER,
        LOCATION_RIGHT_OF_BOTTOMALIGN,
        LOCATION_BELOW_LEFTALIGN,
        LOCATION_BELOW_CENTER,
        LOCATION_BELOW_RIGHTALIGN
    };

    static RelativeLayoutParameter* create() { return autoreleased<RelativeLayoutParameter>(); }
    Type getLayoutType() const override { return TYPE; }
    void setAlign(RelativeAlign align) { _align = align; }
    RelativeAlign getAlign() const { return _align; }
    /// The name by which siblings can refer to the widget.
    void setRelativeName(const std::string& name) { _relativeName = name; }
    const std::string& getRelativeName() const { return _relativeName; }
    /// The relative name of the sibling that the widget is aligned to.
    void setRelativeToWidgetName(const std::string& name) { _relativeToWidgetName = name; }
    const std::string& getRelativeToWidgetName() const { return _relativeToWidgetName; }

    LayoutParameter* createCloneInstance() const override { return create(); }
    void copyProperties(const LayoutParameter* model) override;

private:
    RelativeAlign _align = RelativeAlign::NONE;
    std::string _relativeName, _relativeToWidgetName;
};

}
