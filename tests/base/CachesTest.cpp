#include "engine/base/Shared.h"

#include <gtest/gtest.h>

#include <string>

namespace cc {

TEST(Caches, CallPurgeHandlersRepeatedlyAndEndHandlersOnce)
{
    std::string calls;
    caches::onPurge([&] { calls += "p"; });
    caches::onPurge([&] { caches::onPurge([&] { calls += "q"; }); });   // creates another cache during a purge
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

struct Pantry : Shared<Pantry> {
    void purge() { ++purges; }
    static inline int purges = 0;
};

TEST(Caches, SharedInstancesCanBeRecreatedAndArePurgedOnce)
{
    for (int life = 0; life < 3; ++life) {
        auto* pantry = Pantry::getInstance();
        EXPECT_EQ(Pantry::getInstance(), pantry);
        Pantry::destroyInstance();
    }
    caches::purge();   // there is no instance now
    EXPECT_EQ(Pantry::purges, 0);
    Pantry::getInstance();
    caches::purge();
    EXPECT_EQ(Pantry::purges, 1);
    caches::end();
    Pantry::getInstance();
    caches::purge();
    EXPECT_EQ(Pantry::purges, 2);
    caches::end();
}

}
