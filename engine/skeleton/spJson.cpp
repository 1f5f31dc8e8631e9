#include "engine/skeleton/spJson.h"

#include <algorithm>
#include <limits>

#include <strings.h>

namespace sp {

namespace {

template<class Number> Number numberIn(const rapidjson::Value& value)
{
    using Limits = std::numeric_limits<Number>;
    return value.IsNumber() ? Number(std::clamp<double>(value.GetDouble(), Limits::lowest(), Limits::max())) : 0;
}

}

Json Json::getItem(const char* key) const
{
    for (Json member : members())
        if (strcasecmp(member.name(), key) == 0) return member;
    return {};
}

std::optional<std::string> Json::asString() const
{
    if (!_value || !_value->IsString()) return {};
    return _value->GetString();
}

float Json::asFloat(float missing) const { return _value ? numberIn<float>(*_value) : missing; }

int Json::asInt(int missing) const
{
    if (!_value) return missing;
    return _value->IsTrue() ? 1 : numberIn<int>(*_value);
}

std::span<const rapidjson::Value> Json::array() const
{
    if (!_value || !_value->IsArray()) return {};
    return {_value->Begin(), _value->Size()};
}

std::span<const Json::Member> Json::object() const
{
    if (!_value || !_value->IsObject() || _value->ObjectEmpty()) return {};
    return {&*_value->MemberBegin(), _value->MemberCount()};
}

}
