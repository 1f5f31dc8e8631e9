#pragma once

#include "engine/2d/particle/EmitterSettings.h"
#include "engine/builder/Connections.h"
#include "engine/math/Geometry.h"
#include "engine/renderer/BlendFunc.h"

#include <cstdint>
#include <variant>

namespace cc {
class Animation;
class SpriteFrame;
class Texture2D;
}

namespace ccb {

/// The types of properties in a scene file, with their numbers there.
enum class PropertyType {
    POSITION,
    SIZE,
    POINT,
    POINT_LOCK,
    SCALE_LOCK,
    DEGREES,
    INTEGER,
    FLOAT,
    FLOAT_VAR,
    CHECK,
    SPRITE_FRAME,
    TEXTURE,
    BYTE,
    COLOR3,
    COLOR4F_VAR,
    FLIP,
    BLEND_FUNC,
    FNT_FILE,
    TEXT,
    FONT_TTF,
    INTEGER_LABELED,
    BLOCK,
    ANIMATION,
    CCB_FILE,
    STRING,
    BLOCK_CONTROL,
    FLOAT_SCALE,
    FLOAT_XY
};

struct Flips {
    bool x, y;
};

// Callbacks of menu items and of controls. The handler is empty if no native object has one.
struct BlockData {
    CCBSelectorResolver::MenuHandler handler;
};
struct BlockControlData {
    CCBSelectorResolver::ControlHandler handler;
    cc::Ref* target;
    int controlEvents;
};

/// The value of a property. Its alternative in the variant has the number of its PropertyType. A resource that could
/// not be loaded is null.
using PropertyValue = std::variant<cc::Vec2,   // POSITION
    cc::Size,                                  // SIZE
    cc::Vec2,                                  // POINT
    cc::Vec2,                                  // POINT_LOCK
    cc::Vec2,                                  // SCALE_LOCK
    float,                                     // DEGREES
    int,                                       // INTEGER
    float,                                     // FLOAT
    cc::Range<float>,                          // FLOAT_VAR
    bool,                                      // CHECK
    cc::SpriteFrame*,                          // SPRITE_FRAME
    cc::Texture2D*,                            // TEXTURE
    std::uint8_t,                              // BYTE
    cc::Color3B,                               // COLOR3
    cc::Range<cc::Color4F>,                    // COLOR4F_VAR
    Flips,                                     // FLIP
    cc::BlendFunc,                             // BLEND_FUNC
    std::string,                               // FNT_FILE
    std::string,                               // TEXT
    std::string,                               // FONT_TTF
    int,                                       // INTEGER_LABELED
    BlockData,                                 // BLOCK
    cc::Animation*,                            // ANIMATION
    cc::Node*,                                 // CCB_FILE: the root of that file
    std::string,                               // STRING
    BlockControlData,                          // BLOCK_CONTROL
    float,                                     // FLOAT_SCALE
    cc::Vec2>;                                 // FLOAT_XY

template<PropertyType type> using ValueOf = std::variant_alternative_t<std::size_t(type), PropertyValue>;

template<PropertyType type> PropertyValue makeValue(ValueOf<type> value)
{
    return PropertyValue(std::in_place_index<std::size_t(type)>, std::move(value));
}
template<PropertyType type> const ValueOf<type>& get(const PropertyValue& value)
{
    return std::get<std::size_t(type)>(value);
}
inline PropertyType typeOf(const PropertyValue& value) { return PropertyType(value.index()); }

}
