#pragma once

#include "engine/file/Json.h"

#include <span>

namespace ccs {

using Json = rapidjson::Value;

/// Looks values up in a parsed JSON document, whatever the file held. What is missing, null or of another type gives
/// the default, or a null value in which further lookups find nothing.
class DictionaryHelper {
public:
    static const Json& getSubDictionary_json(const Json& root, const char* key);
    static const Json& getSubDictionary_json(const Json& root, int index);
    static const Json& getSubDictionary_json(const Json& root, const char* key, int index);
    static const Json& getDictionaryFromArray_json(const Json& root, const char* key, int index);
    static std::span<const Json> getArray_json(const Json& root, const char* key);   // its elements, for a loop
    static int getArrayCount_json(const Json& root, const char* key, int def = 0);

    // A number stops at the limits of its type, and as an int it loses its fraction.
    static int getIntValue_json(const Json& root, const char* key, int def = 0);
    static float getFloatValue_json(const Json& root, const char* key, float def = 0);
    static float getFloatValueFromArray_json(const Json& root, const char* arrayKey, int index, float def = 0);
    static bool getBooleanValue_json(const Json& root, const char* key, bool def = false);   // another type is false
    static const char* getStringValue_json(const Json& root, const char* key, const char* def = nullptr);
    static const char* getStringValueFromArray_json(
        const Json& root, const char* arrayKey, int index, const char* def = nullptr);

    static bool checkObjectExist_json(const Json& root) { return !root.IsNull(); }
    static bool checkObjectExist_json(const Json& root, const char* key);   // also when its value is null
    static bool checkObjectExist_json(const Json& root, int index);
};

}
