#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <variant>
#include <vector>

namespace cc {

class Value;
using ValueVector = std::vector<Value>;
using ValueMap = std::unordered_map<std::string, Value>;
using ValueMapIntKey = std::unordered_map<int, Value>;

/// A value of a property list or a setting. Each `as...` function accepts values of all types, and returns 0, false or
/// an empty result when it can't convert one.
class Value {
public:
    enum class Type { NONE, BYTE, INTEGER, FLOAT, DOUBLE, BOOLEAN, STRING, VECTOR, MAP, INT_KEY_MAP };
    static const Value Null;

    Value() = default;
    Value(unsigned char byte) : _data(byte) {}
    Value(int number) : _data(number) {}
    Value(float number) : _data(number) {}
    Value(double number) : _data(number) {}
    Value(bool flag) : _data(flag) {}
    Value(const char* text) : _data(std::string(text ? text : "")) {}
    Value(std::string text) : _data(std::move(text)) {}
    Value(ValueVector vector) : _data(Box(std::move(vector))) {}
    Value(ValueMap map) : _data(Box(std::move(map))) {}
    Value(ValueMapIntKey map) : _data(Box(std::move(map))) {}
    Value(const void*) = delete;
    Value(const Value&) = default;
    Value(Value&& other) noexcept : _data(std::exchange(other._data, {})) {}   // the other value becomes NONE
    Value& operator=(Value other) noexcept   // takes a copy, because the other value may be a part of this one
    {
        _data.swap(other._data);
        return *this;
    }

    Type getType() const { return Type(_data.index()); }
    bool isNull() const { return getType() == Type::NONE; }
    void clear() { *this = {}; }
    void reset(Type type);   // becomes an empty value of that type, unless it already has this type

    unsigned char asByte() const;
    int asInt() const;
    float asFloat() const;
    double asDouble() const;
    bool asBool() const;
    std::string asString() const;

    /// The container in this value. If the value has another type, the const functions return an empty container, and
    /// the others first turn the value into an empty container.
    const ValueVector& asValueVector() const;
    const ValueMap& asValueMap() const;
    const ValueMapIntKey& asIntKeyMap() const;
    ValueVector& asValueVector();
    ValueMap& asValueMap();
    ValueMapIntKey& asIntKeyMap();

    std::string getDescription() const;

private:
    /// A container on the heap: so values stay small, and a container keeps its address while a reader fills it.
    template<class T> struct Box {
        std::unique_ptr<T> content;

        explicit Box(T&& content) : content(std::make_unique<T>(std::move(content))) {}
        Box(const Box& other) : content(std::make_unique<T>(*other.content)) {}
        Box(Box&&) noexcept = default;
        Box& operator=(Box&&) noexcept = default;
    };
    template<class T> const T& contentOr(const T& nothing) const
    {
        auto* box = std::get_if<Box<T>>(&_data);
        return box ? *box->content : nothing;
    }

    std::variant<std::monostate, unsigned char, int, float, double, bool, std::string, Box<ValueVector>, Box<ValueMap>,
        Box<ValueMapIntKey>>
        _data;
};

/// The value under the key, or Value::Null when there is none.
template<class Map> const Value& valueAt(const Map& map, const typename Map::key_type& key)
{
    const auto found = map.find(key);
    return found == map.end() ? Value::Null : found->second;
}

extern const ValueVector ValueVectorNull;
extern const ValueMap ValueMapNull;
extern const ValueMapIntKey ValueMapIntKeyNull;

}
