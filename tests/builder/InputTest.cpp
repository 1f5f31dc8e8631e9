#include "engine/builder/CCBInput.h"

#include <gtest/gtest.h>

#include <climits>

using ccb::CCBInput;
using Bytes = std::vector<std::uint8_t>;

TEST(CCBInput, ReadsVariableLengthIntegers)
{
    const struct {
        Bytes bytes;
        bool isSigned;
        int number;
    } cases[] = {{{0x01}, false, 0}, {{0x02}, false, 1}, {{0x06}, false, 2}, {{0x04}, false, 3}, {{0x0C}, false, 5},
        {{0x70, 0x00}, false, 27}, {{0xC0, 0x14}, false, 100}, {{0x00, 0x69, 0x01}, false, 300}, {{0x01}, true, 0},
        {{0x02}, true, -1}, {{0x06}, true, 1}, {{0x04}, true, -2}, {{0x14}, true, 2}, {{0x68}, true, 5},
        {{0x80, 0x09}, true, -100}, {{0, 0, 0, 0, 1, 0, 0, 0, 0}, true, INT_MIN}};
    for (const auto& [bytes, isSigned, number] : cases) {
        CCBInput input(bytes);
        EXPECT_EQ(number, input.readInt(isSigned));
        EXPECT_EQ(int(bytes.size()), input.getOffset()) << number;
        EXPECT_TRUE(input.isSound()) << number;
    }
}

TEST(CCBInput, ReadsFloatsInAllEncodings)
{
    const std::pair<Bytes, float> cases[] = {{{0}, 0}, {{1}, 1}, {{2}, -1}, {{3}, 0.5f}, {{4, 0x68}, 5},
        {{5, 0, 0, 0x80, 0x3F}, 1}, {{200, 0, 0, 0x20, 0xC0}, -2.5f}, {{5, 0, 0, 0x80, 0x7F}, 0},
        {{5, 0, 0, 0xC0, 0x7F}, 0}};
    for (const auto& [bytes, number] : cases) {
        CCBInput input(bytes);
        EXPECT_EQ(number, input.readFloat());
        EXPECT_EQ(int(bytes.size()), input.getOffset()) << number;
    }
}

TEST(CCBInput, EndsStringsAtTheFirstNullCharacter)
{
    const Bytes bytes{0, 5, 'a', 'b', 0, 'c', 'd', 9};
    CCBInput input(bytes);
    EXPECT_EQ("ab", input.readUTF8());
    EXPECT_EQ(9, input.readByte());
}

TEST(CCBInput, ReturnsZeroAfterAnError)
{
    const Bytes bytes{0, 0, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF};
    CCBInput input(bytes);
    EXPECT_EQ(0, input.readInt(false));
    EXPECT_EQ(0, input.readByte());
    EXPECT_EQ("", input.readUTF8());
    EXPECT_STREQ("has a number that is too long", input.getFault());
}
