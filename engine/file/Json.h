#pragma once

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

#include <rapidjson/document.h>

#include <concepts>
#include <memory>
#include <ranges>
#include <span>
#include <string>
#include <string_view>

namespace cc {

/// The maximum nesting of a document, so that readers can use recursion.
inline constexpr int maxJsonDepth = 256;

/// A value in a JsonDocument, valid as long as the document exists. When a value is missing, null or of another type,
/// functions return the default, and its members and elements are missing, too.
class Json {
public:
    using Key = const char*;

    Json() = default;
    Json(const rapidjson::Value& value, Key name = "") : _value(&value), _name(name) {}

    explicit operator bool() const { return _value; }   // true if the value exists, even if it is null
    bool isNull() const { return !_value || _value->IsNull(); }
    bool isObject() const { return _value && _value->IsObject(); }
    bool isList() const { return _value && _value->IsArray(); }
    bool isText() const { return _value && _value->IsString(); }
    bool isNumber() const { return _value && _value->IsNumber(); }
    bool isFlag() const { return _value && _value->IsBool(); }

    std::string_view asText(std::string_view def = {}) const;   // a zero byte follows the text
    bool asFlag(bool def = false) const;                        // false for another type
    float asNumber(float def = 0) const;                        // limited to the range of float
    int asInteger(int def = 0) const;                           // limited to the range of int; the fraction is removed
    std::string toString() const;                               // as JSON

    Json at(Key key) const;
    Json at(int index) const;
    const char* name() const { return _name; }   // the key under which it was found
    auto elements() const { return array() | std::views::transform(ofElement); }
    auto members() const { return object() | std::views::transform(ofMember); }

    // ---- the members of an object
    bool has(std::convertible_to<Key> auto... keys) const { return (bool(at(keys)) && ...); }
    bool hasText(Key key) const { return at(key).isText(); }
    auto list(Key key) const { return at(key).elements(); }
    std::string text(Key key, std::string_view def = {}) const { return std::string(at(key).asText(def)); }
    bool flag(Key key, bool def = false) const { return at(key).asFlag(def); }
    float number(Key key, float def = 0) const { return at(key).asNumber(def); }
    int integer(Key key, int def = 0) const { return at(key).asInteger(def); }
    std::uint8_t byte(Key key, int def = 0) const { return std::uint8_t(integer(key, def)); }   // the low 8 bits
    /// The result may be a number that Enum doesn't have.
    template<class Enum> Enum choice(Key key) const { return Enum(integer(key)); }
    Vec2 point(Key x, Key y) const { return {number(x), number(y)}; }
    Size size(Key width, Key height) const { return {number(width), number(height)}; }
    Color3B color(Key r, Key g, Key b, int def = 0) const { return {byte(r, def), byte(g, def), byte(b, def)}; }

private:
    using Member = rapidjson::Value::Member;

    static Json ofElement(const rapidjson::Value& element) { return element; }
    static Json ofMember(const Member& member) { return {member.value, member.name.GetString()}; }
    std::span<const rapidjson::Value> array() const;
    std::span<const Member> object() const;

    const rapidjson::Value* _value = nullptr;
    Key _name = "";
};

/// Owns the values of a parsed text. As a Json, it is the root value.
class JsonDocument : public Json {
public:
    JsonDocument() = default;
    explicit JsonDocument(std::unique_ptr<const rapidjson::Document> tree) : Json(*tree), _tree(std::move(tree)) {}

private:
    std::unique_ptr<const rapidjson::Document> _tree;
};

/// Parses a text. If it is malformed or nested too deeply, logs the error under `name` and returns an empty document.
/// `faultOffset` then returns the position of the error.
JsonDocument parseJson(std::string_view text, const std::string& name, std::size_t* faultOffset = nullptr);
JsonDocument readJson(const std::string& fileName);   // does the same for a file; logs a missing file, too

}
