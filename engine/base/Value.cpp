#include "engine/base/Value.h"

#include "engine/base/StringUtils.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>

namespace cc {

constinit const Value Value::Null;
const ValueVector ValueVectorNull;
const ValueMap ValueMapNull;
const ValueMapIntKey ValueMapIntKeyNull;

void Value::reset(Type type)
{
    static const Value empty[] = {
        Value(), static_cast<unsigned char>(0), 0, 0.0f, 0.0, false, "", ValueVector(), ValueMap(), ValueMapIntKey()};
    if (type != getType()) *this = empty[int(type)];
}

unsigned char Value::asByte() const { return static_cast<unsigned char>(asInt()); }

int Value::asInt() const
{
    const auto* text = std::get_if<std::string>(&_data);
    const double number = text ? double(std::strtol(text->c_str(), nullptr, 10)) : asDouble();
    using Limits = std::numeric_limits<int>;
    return std::isnan(number) ? 0 : int(std::clamp<double>(number, Limits::min(), Limits::max()));
}

float Value::asFloat() const { return float(asDouble()); }

double Value::asDouble() const
{
    return std::visit(
        []<class T>(const T& content) -> double {
            if constexpr (std::is_arithmetic_v<T>) return content;
            else if constexpr (std::is_same_v<T, std::string>) return std::atof(content.c_str());
            else return 0;
        },
        _data);
}

bool Value::asBool() const
{
    const auto* text = std::get_if<std::string>(&_data);
    return text ? *text != "0" && *text != "false" : asDouble() != 0;
}

std::string Value::asString() const
{
    switch (getType()) {
    case Type::BYTE: return std::string(1, char(asByte()));
    case Type::INTEGER: return std::to_string(asInt());
    case Type::FLOAT: return StringUtils::format("%.7f", asDouble());
    case Type::DOUBLE: return StringUtils::format("%.16f", asDouble());
    case Type::BOOLEAN: return asBool() ? "true" : "false";
    case Type::STRING: return std::get<std::string>(_data);
    default: return {};
    }
}

const ValueVector& Value::asValueVector() const { return contentOr(ValueVectorNull); }
const ValueMap& Value::asValueMap() const { return contentOr(ValueMapNull); }
const ValueMapIntKey& Value::asIntKeyMap() const { return contentOr(ValueMapIntKeyNull); }

ValueVector& Value::asValueVector()
{
    reset(Type::VECTOR);
    return *std::get<Box<ValueVector>>(_data).content;
}

ValueMap& Value::asValueMap()
{
    reset(Type::MAP);
    return *std::get<Box<ValueMap>>(_data).content;
}

ValueMapIntKey& Value::asIntKeyMap()
{
    reset(Type::INT_KEY_MAP);
    return *std::get<Box<ValueMapIntKey>>(_data).content;
}

namespace {

std::string describe(const Value& value, int depth)
{
    const std::string margin(depth, '\t');
    std::string text = depth > 0 ? "\n" + margin : "";   // a container begins on a line of its own
    auto add = [&](const std::string& key, const Value& content) {
        text += margin + '\t' + key + ": " + describe(content, depth + 1);
    };
    switch (value.getType()) {
    case Value::Type::VECTOR:
        text += "[\n";
        for (int i = 0; auto& content : value.asValueVector()) add(std::to_string(i++), content);
        return text + margin + "]\n";
    case Value::Type::MAP:
        text += "{\n";
        for (auto& [key, content] : value.asValueMap()) add(key, content);
        return text + margin + "}\n";
    case Value::Type::INT_KEY_MAP:
        text += "{\n";
        for (auto& [key, content] : value.asIntKeyMap()) add(std::to_string(key), content);
        return text + margin + "}\n";
    default: return value.asString() + '\n';
    }
}

}

std::string Value::getDescription() const { return '\n' + describe(*this, 0); }

}
