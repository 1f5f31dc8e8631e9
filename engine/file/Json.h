#pragma once

#include "engine/math/Color.h"

#include <rapidjson/document.h>

#include <concepts>
#include <memory>
#include <ranges>
#include <span>
#include <string>
#include <string_view>

namespace cc {

/// Readers may follow a document's tree by recursion: none is nested deeper than this.
inline constexpr int maxJsonDepth = 256;

/// Looks at a value in a JsonDocument, whatever the file held: what is missing, null or of another type gives the default,
/// and looking further into it finds nothing. It is valid as long as the document.
class Json {
public:
    using Key = const char*;

    Json() = default;
    Json(const rapidjson::Value& value, Key name = "") : _value(&value), _name(name) {}

    explicit operator bool() const { return _value; }   // whether it is there, be it null
    bool isNull() const { return !_value || _value->IsNull(); }
    bool isObject() const { return _value && _value->IsObject(); }
    bool isList() const { return _value && _value->IsArray(); }
    bool isText() const { return _value && _value->IsString(); }
    bool isNumber() const { return _value && _value->IsNumber(); }
    bool isFlag() const { return _value && _value->IsBool(); }

    std::string_view asText(std::string_view def = {}) const;   // ends with a zero, which it doesn't count
    bool asFlag(bool def = false) const;                        // another type is false
    float asNumber(float def = 0) const;                        // stops at the limits of its type
    int asInteger(int def = 0) const;                           // and here it loses its fraction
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
    std::uint8_t byte(Key key, int def = 0) const { return std::uint8_t(integer(key, def)); }   // the low bits
    template<class Enum> Enum choice(Key key) const { return Enum(integer(key)); }              // may be none of them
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

/// Owns the values of a text, and shows the first one.
class JsonDocument : public Json {
public:
    JsonDocument() = default;
    explicit JsonDocument(std::unique_ptr<const rapidjson::Document> tree) : Json(*tree), _tree(std::move(tree)) {}

private:
    std::unique_ptr<const rapidjson::Document> _tree;
};

/// There is nothing in it, and a line in the log, when the text is malformed or nested too deeply. `faultOffset` is then
/// where that was seen.
JsonDocument parseJson(std::string_view text, const std::string& name, std::size_t* faultOffset = nullptr);
JsonDocument readJson(const std::string& fileName);   // the same for a file, which may be missing

}
