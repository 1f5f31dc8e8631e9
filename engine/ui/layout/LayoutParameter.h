#pragma once

#include "engine/base/Ref.h"

#include <string>

namespace cc::ui {

/// The room that a widget keeps free around itself.
struct Margin {
    float left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Margin&) const = default;
};

/// Says where a layout puts a widget. Each kind of layout reads its own kind of parameter.
class LayoutParameter : public Ref {
public:
    enum class Type { NONE, LINEAR, RELATIVE };

    static LayoutParameter* create() { return autoreleased<LayoutParameter>(); }
    virtual Type getLayoutType() const { return Type::NONE; }
    void setMargin(const Margin& margin) { _margin = margin; }
    const Margin& getMargin() const { return _margin; }

    LayoutParameter* clone() const;
    virtual LayoutParameter* createCloneInstance() const { return create(); }   // an empty one of its kind
    virtual void copyProperties(const LayoutParameter* model) { _margin = model->_margin; }

private:
    Margin _margin;
};

/// For widgets in a row or in a column.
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

/// For widgets that stand at a side of their parent, or beside one another.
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
    void setRelativeName(const std::string& name) { _relativeName = name; }   // what siblings know the widget by
    const std::string& getRelativeName() const { return _relativeName; }
    void setRelativeToWidgetName(const std::string& name) { _relativeToWidgetName = name; }   // whom it stands beside
    const std::string& getRelativeToWidgetName() const { return _relativeToWidgetName; }

    LayoutParameter* createCloneInstance() const override { return create(); }
    void copyProperties(const LayoutParameter* model) override;

private:
    RelativeAlign _align = RelativeAlign::NONE;
    std::string _relativeName, _relativeToWidgetName;
};

}
