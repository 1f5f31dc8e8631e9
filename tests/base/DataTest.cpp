#include "engine/base/Data.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace cc {

namespace {

Data dataFrom(std::string_view text)
{
    Data data;
    data.copy(reinterpret_cast<const unsigned char*>(text.data()), std::ssize(text));
    return data;
}

}

TEST(Data, CopiesAreIndependent)
{
    Data data = dataFrom("abc"), copy = data;
    copy.getBytes()[0] = 'x';
    EXPECT_EQ(data.text(), "abc");

    data = std::move(copy);
    EXPECT_EQ(data.text(), "xbc");
    EXPECT_TRUE(copy.isNull());
    data.copy(data.getBytes(), 0);
    EXPECT_TRUE(data.isNull());
    data.copy(nullptr, -1);
    EXPECT_TRUE(data.isNull());
}

TEST(Data, CanBeAssignedAPartOfItself)
{
    Data data = dataFrom("abcdef");
    data.copy(data.getBytes() + 2, 3);
    EXPECT_EQ(data.text(), "cde");
    data.fastSet(data.getBytes(), 2);
    EXPECT_EQ(data.text(), "cd");
    data.fastSet(static_cast<unsigned char*>(std::malloc(1)), 1);
    EXPECT_EQ(data.getSize(), 1);
}

TEST(Data, IsNullTerminated)
{
    Data data = dataFrom("abcdef");
    EXPECT_STREQ(data.text().data(), "abcdef");
    data.shrink(3);
    EXPECT_STREQ(data.text().data(), "abc");
    EXPECT_EQ(data.getSize(), 3);
}

}
