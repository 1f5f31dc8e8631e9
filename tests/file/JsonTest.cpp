#include "engine/file/DictionaryHelper.h"

#include <gtest/gtest.h>

#include <limits>

using ccs::DictionaryHelper;

TEST(Json, RejectsInvalidAndDeeplyNestedText)
{
    const auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    const std::pair<std::string, bool> cases[] = {
        {"{}", true},
        {"\xEF\xBB\xBF{}", true},
        {"{}\x04\x04", true},
        {nested(cc::maxJsonDepth), true},
        {nested(cc::maxJsonDepth + 1), false},
        {nested(500000), false},
        {"", false},
        {R"({"a": [1, )", false},
        {R"({"a": 1e999})", false},
    };
    for (const auto& [text, isSound] : cases) {
        EXPECT_EQ(isSound, bool(cc::parseJson(text, "test"))) << text.substr(0, 20);
    }
}

TEST(DictionaryHelper, ReturnsTheDefaultForMissingValuesAndOtherTypes)
{
    const auto json = cc::parseJson(R"({"null": null, "one": 1, "half": -2.5, "huge": 1e300, "list": [3, "x"]})", "");

    EXPECT_EQ(1.0f, DictionaryHelper::getFloatValue_json(json, "one"));
    EXPECT_EQ(-2, DictionaryHelper::getIntValue_json(json, "half"));
    EXPECT_EQ(std::numeric_limits<int>::max(), DictionaryHelper::getIntValue_json(json, "huge"));
    EXPECT_EQ(std::numeric_limits<float>::max(), DictionaryHelper::getFloatValue_json(json, "huge"));
    EXPECT_EQ(7, DictionaryHelper::getIntValue_json(json, "list", 7));
    EXPECT_STREQ("none", DictionaryHelper::getStringValue_json(json, "one", "none"));
    EXPECT_FALSE(DictionaryHelper::getBooleanValue_json(json, "one", true));
    EXPECT_TRUE(DictionaryHelper::getBooleanValue_json(json, "null", true));
    EXPECT_TRUE(DictionaryHelper::checkObjectExist_json(json, "null"));

    EXPECT_EQ(3.0f, DictionaryHelper::getFloatValueFromArray_json(json, "list", 0));
    EXPECT_STREQ("x", DictionaryHelper::getStringValueFromArray_json(json, "list", 1));
    EXPECT_EQ(7, DictionaryHelper::getArrayCount_json(json, "one", 7));
    for (int index : {-1, 2}) EXPECT_TRUE(DictionaryHelper::getSubDictionary_json(json, "list", index).isNull());
    for (const char* key : {"missing", "one", "list"})
        EXPECT_EQ(7, DictionaryHelper::getIntValue_json(DictionaryHelper::getSubDictionary_json(json, key), "a", 7));
}
