#include "platform/StandardOutput.h"

#include <gtest/gtest.h>

#include <cstdio>

TEST(StandardOutput, IsDiscardedOnlyDuringTheCall)
{
    testing::internal::CaptureStdout();
    std::printf("before, ");
    platform::runSilently([] { std::printf("during, "); });
    std::printf("after");
    EXPECT_EQ("before, after", testing::internal::GetCapturedStdout());
}
