#pragma once

#include "engine/file/DictionaryHelper.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

namespace ccs {

/// Reads a JSON file of the game. False, with a line in the log and a null document, when it is missing or malformed.
bool readJson(const std::string& fileName, rapidjson::Document& document);

/// An object in one of the editor's files, read as the engine's types. What is missing, null or of another type gives
/// the default. It is valid as long as its document.
class Fields {
public:
    using Key = const char*;

    Fields(const Json& json) : _json(json) {}
    const Json& json() const { return _json; }

    /// A key counts even when its value is null.
    bool has(std::convertible_to<Key> auto... keys) const
    {
        return (Helper::checkObjectExist_json(_json, keys) && ...);
    }
    bool hasText(Key key) const { return object(key).json().IsString(); }

    Fields object(Key key) const { return Helper::getSubDictionary_json(_json, key); }
    std::span<const Json> list(Key key) const { return Helper::getArray_json(_json, key); }
    std::string text(Key key, const char* def = "") const { return Helper::getStringValue_json(_json, key, def); }
    bool flag(Key key, bool def = false) const { return Helper::getBooleanValue_json(_json, key, def); }
    float number(Key key, float def = 0) const { return Helper::getFloatValue_json(_json, key, def); }
    int integer(Key key, int def = 0) const { return Helper::getIntValue_json(_json, key, def); }
    std::uint8_t byte(Key key, int def = 0) const { return std::uint8_t(integer(key, def)); }   // the low bits
    template<class Enum> Enum choice(Key key) const { return Enum(integer(key)); }              // may be none of them

    cc::Vec2 point(Key x, Key y) const { return {number(x), number(y)}; }
    cc::Size size(Key width, Key height) const { return {number(width), number(height)}; }
    cc::Color3B color(Key r, Key g, Key b, int def = 0) const { return {byte(r, def), byte(g, def), byte(b, def)}; }

private:
    using Helper = DictionaryHelper;

    const Json& _json;
};

}
