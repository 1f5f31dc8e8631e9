#include "engine/base/Caches.h"

#include <gtest/gtest.h>

#include <string>

namespace cc {

TEST(Caches, ThePurgeRepeatsAndTheEndComesOnce)
{
    std::string calls;
    caches::onPurge([&] { calls += "p"; });
    caches::onPurge([&] { caches::onPurge([&] { calls += "q"; }); });   // it makes another cache
    caches::onEnd([&] { calls += "1"; });
    caches::onEnd([&] {
        calls += "2";
        caches::onEnd([&] { calls += "3"; });
    });
    caches::purge();
    EXPECT_EQ(calls, "p");
    caches::purge();
    EXPECT_EQ(calls, "ppq");
    caches::end();
    EXPECT_EQ(calls, "ppq231");
    caches::purge();
    caches::end();
    EXPECT_EQ(calls, "ppq231");
}

}
