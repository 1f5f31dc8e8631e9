#pragma once

#include "engine/file/Json.h"

namespace ccs {

/// The functions of Json under their older names, for a game's own readers of editor files.
struct DictionaryHelper {
    using Json = cc::Json;

    static Json getSubDictionary_json(Json root, const char* key) { return root.at(key); }
    static Json getSubDictionary_json(Json root, int index) { return root.at(index); }
    static Json getSubDictionary_json(Json root, const char* key, int index) { return root.at(key).at(index); }
    static Json getDictionaryFromArray_json(Json root, const char* key, int index) { return root.at(key).at(index); }
    static int getArrayCount_json(Json root, const char* key, int def = 0)
    {
        return root.at(key).isList() ? int(root.list(key).size()) : def;
    }
    static int getIntValue_json(Json root, const char* key, int def = 0) { return root.integer(key, def); }
    static float getFloatValue_json(Json root, const char* key, float def = 0) { return root.number(key, def); }
    static bool getBooleanValue_json(Json root, const char* key, bool def = false) { return root.flag(key, def); }
    static const char* getStringValue_json(Json root, const char* key, const char* def = nullptr)
    {
        return root.hasText(key) ? root.at(key).asText().data() : def;
    }
    static float getFloatValueFromArray_json(Json root, const char* arrayKey, int index, float def = 0)
    {
        return root.at(arrayKey).at(index).asNumber(def);
    }
    static const char* getStringValueFromArray_json(
        Json root, const char* arrayKey, int index, const char* def = nullptr)
    {
        const Json element = root.at(arrayKey).at(index);
        return element.isText() ? element.asText().data() : def;
    }
    static bool checkObjectExist_json(Json root) { return !root.isNull(); }
    static bool checkObjectExist_json(Json root, const char* key) { return root.has(key); }
    static bool checkObjectExist_json(Json root, int index) { return bool(root.at(index)); }
};

}
