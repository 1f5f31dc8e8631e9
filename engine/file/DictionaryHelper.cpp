#include "engine/file/DictionaryHelper.h"

#include <algorithm>
#include <limits>

namespace ccs {

namespace {

const Json null;

template<class Number> Number numberOr(const Json& value, Number def)
{
    using Limits = std::numeric_limits<Number>;
    return value.IsNumber() ? Number(std::clamp<double>(value.GetDouble(), Limits::lowest(), Limits::max())) : def;
}

const char* stringOr(const Json& value, const char* def) { return value.IsString() ? value.GetString() : def; }

}

const Json& DictionaryHelper::getSubDictionary_json(const Json& root, const char* key)
{
    if (!root.IsObject()) return null;
    const auto member = root.FindMember(key);
    return member == root.MemberEnd() ? null : member->value;
}

const Json& DictionaryHelper::getSubDictionary_json(const Json& root, int index)
{
    return checkObjectExist_json(root, index) ? root[index] : null;
}

const Json& DictionaryHelper::getSubDictionary_json(const Json& root, const char* key, int index)
{
    return getSubDictionary_json(getSubDictionary_json(root, key), index);
}

const Json& DictionaryHelper::getDictionaryFromArray_json(const Json& root, const char* key, int index)
{
    return getSubDictionary_json(root, key, index);
}

std::span<const Json> DictionaryHelper::getArray_json(const Json& root, const char* key)
{
    const Json& array = getSubDictionary_json(root, key);
    if (!array.IsArray()) return {};
    return {array.Begin(), array.Size()};
}

int DictionaryHelper::getArrayCount_json(const Json& root, const char* key, int def)
{
    const Json& array = getSubDictionary_json(root, key);
    return array.IsArray() ? int(array.Size()) : def;
}

int DictionaryHelper::getIntValue_json(const Json& root, const char* key, int def)
{
    return numberOr(getSubDictionary_json(root, key), def);
}

float DictionaryHelper::getFloatValue_json(const Json& root, const char* key, float def)
{
    return numberOr(getSubDictionary_json(root, key), def);
}

float DictionaryHelper::getFloatValueFromArray_json(const Json& root, const char* arrayKey, int index, float def)
{
    return numberOr(getSubDictionary_json(root, arrayKey, index), def);
}

bool DictionaryHelper::getBooleanValue_json(const Json& root, const char* key, bool def)
{
    const Json& value = getSubDictionary_json(root, key);
    return value.IsNull() ? def : value.IsTrue();
}

const char* DictionaryHelper::getStringValue_json(const Json& root, const char* key, const char* def)
{
    return stringOr(getSubDictionary_json(root, key), def);
}

const char* DictionaryHelper::getStringValueFromArray_json(
    const Json& root, const char* arrayKey, int index, const char* def)
{
    return stringOr(getSubDictionary_json(root, arrayKey, index), def);
}

bool DictionaryHelper::checkObjectExist_json(const Json& root, const char* key)
{
    return root.IsObject() && root.HasMember(key);
}

bool DictionaryHelper::checkObjectExist_json(const Json& root, int index)
{
    return root.IsArray() && index >= 0 && unsigned(index) < root.Size();
}

}
