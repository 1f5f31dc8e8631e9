#include "engine/base/Log.h"

#include <gtest/gtest.h>

namespace cc {

TEST(Log, WritesALineAndPassesItToTheSink)
{
    static std::string sunk;
    setLogSink([](std::string_view line) { sunk += line; });
    testing::internal::CaptureStdout();
    log("%d %s", 5, "trees");
    log("%*s", 20000, "");
    setLogSink(nullptr);
    log("quiet");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "cc: 5 trees\ncc: " + std::string(16380, ' ') + "\ncc: quiet\n");
    EXPECT_EQ(sunk, "5 trees\n" + std::string(16380, ' ') + "\n");
}

}
