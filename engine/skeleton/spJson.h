#pragma once

#include "engine/file/Json.h"

#include <optional>
#include <ranges>
#include <span>

namespace sp {

/// Looks at a parsed value by the rules of skeleton files: keys match in any letter case, a default stands only for
/// what is missing, and a value of the wrong type reads as 0 or as nothing.
class Json {
public:
    Json() = default;
    explicit Json(const rapidjson::Value& value, const char* name = "") : _value(&value), _name(name) {}

    explicit operator bool() const { return _value; }   // whether it is there
    const char* name() const { return _name; }          // its key in an object
    Json getItem(const char* key) const;

    auto elements() const { return array() | std::views::transform(ofElement); }
    auto members() const { return object() | std::views::transform(ofMember); }

    std::optional<std::string> asString() const;
    float asFloat(float missing = 0) const;
    int asInt(int missing = 0) const;   // true is 1

    std::optional<std::string> getString(const char* key) const { return getItem(key).asString(); }
    float getFloat(const char* key, float missing = 0) const { return getItem(key).asFloat(missing); }
    int getInt(const char* key, int missing = 0) const { return getItem(key).asInt(missing); }

private:
    using Member = rapidjson::Value::Member;

    static Json ofElement(const rapidjson::Value& element) { return Json(element); }
    static Json ofMember(const Member& member) { return Json(member.value, member.name.GetString()); }
    std::span<const rapidjson::Value> array() const;
    std::span<const Member> object() const;

    const rapidjson::Value* _value = nullptr;
    const char* _name = "";
};

}
