#include "engine/base/Value.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace cc {

TEST(Value, ConvertsBetweenAllTypes)
{
    constexpr int largest = std::numeric_limits<int>::max(), smallest = std::numeric_limits<int>::min();
    const struct {
        Value value;
        int asByte, asInt;
        double asDouble;
        bool asBool;
        const char* asString;
    } rows[] = {
        {{}, 0, 0, 0, false, ""},
        {static_cast<unsigned char>(65), 65, 65, 65, true, "A"},
        {300, 44, 300, 300, true, "300"},
        {1.5f, 1, 1, 1.5, true, "1.5000000"},
        {-1.75f, 255, -1, -1.75, true, "-1.7500000"},
        {0.1, 0, 0, 0.1, true, "0.1000000000000000"},
        {true, 1, 1, 1, true, "true"},
        {false, 0, 0, 0, false, "false"},
        {"12abc", 12, 12, 12, true, "12abc"},
        {" 3.5", 3, 3, 3.5, true, " 3.5"},
        {"0", 0, 0, 0, false, "0"},
        {"false", 0, 0, 0, false, "false"},
        {"FALSE", 0, 0, 0, true, "FALSE"},
        {"", 0, 0, 0, true, ""},
        {ValueVector{1, 2}, 0, 0, 0, false, ""},
        {ValueMap{{"a", 1}}, 0, 0, 0, false, ""},
        {"99999999999", 255, largest, 99999999999.0, true, "99999999999"},   // a file may contain any number
        {-1e30, 0, smallest, -1e30, true, "-1000000000000000019884624838656.0000000000000000"},
        {std::numeric_limits<double>::infinity(), 255, largest, HUGE_VAL, true, "inf"},
    };
    for (auto& [value, asByte, asInt, asDouble, asBool, asString] : rows) {
        SCOPED_TRACE(asString);
        EXPECT_EQ(value.asByte(), asByte);
        EXPECT_EQ(value.asInt(), asInt);
        EXPECT_EQ(value.asDouble(), asDouble);
        EXPECT_EQ(value.asFloat(), float(asDouble));
        EXPECT_EQ(value.asBool(), asBool);
        EXPECT_EQ(value.asString(), asString);
    }
    EXPECT_EQ(Value(std::nan("")).asInt(), 0);
}

TEST(Value, CanBeAssignedItsOwnElement)
{
    Value value = ValueVector{ValueVector{7, 8}, 9};
    value = value.asValueVector()[0];
    EXPECT_EQ(value.asValueVector().at(1).asInt(), 8);
    value = std::move(value.asValueVector()[0]);
    EXPECT_EQ(value.asInt(), 7);
}

TEST(Value, CopiesAreIndependent)
{
    Value map = ValueMap{{"a", 1}}, copy = map;
    copy.asValueMap()["a"] = 2;
    EXPECT_EQ(map.asValueMap()["a"].asInt(), 1);

    const Value moved = std::move(map);
    EXPECT_TRUE(map.isNull());
    EXPECT_EQ(moved.asValueMap().size(), 1u);
}

TEST(Value, ReturnsAnEmptyContainerForOtherTypes)
{
    const Value number = 5;
    EXPECT_TRUE(number.asValueMap().empty());
    EXPECT_TRUE(number.asValueVector().empty());
    EXPECT_TRUE(number.asIntKeyMap().empty());

    Value value = number;
    value.asValueMap()["list"].asValueVector().push_back("x");
    EXPECT_EQ(value.asValueMap()["list"].asValueVector()[0].asString(), "x");
    EXPECT_TRUE(ValueMapNull.empty());
}

TEST(Value, IsDescribedAsAnIndentedTree)
{
    const Value value = ValueMap{{"list", ValueVector{1, ValueMapIntKey{{7, "seven"}}}}};
    EXPECT_EQ(value.getDescription(), "\n{\n\tlist: \n\t[\n\t\t0: 1\n\t\t1: \n\t\t{\n\t\t\t7: seven\n\t\t}\n\t]\n}\n");
    EXPECT_EQ(Value().getDescription(), "\n\n");
}

}
