#include "engine/base/AutoreleasePool.h"
#include "tests/base/Probe.h"

#include <gtest/gtest.h>

#include <set>
#include <thread>

namespace cc {

namespace {

void endFrame() { PoolManager::getInstance()->getCurrentPool()->clear(); }

}

TEST(Ref, HasAUniqueIdOnAnyThread)
{
    std::vector<unsigned> numbers[4];
    std::vector<std::jthread> threads;
    for (auto& mine : numbers)
        threads.emplace_back([&mine] {
            for (int i = 0; i < 10000; ++i) mine.push_back(Ref().getObjectID());
        });
    threads.clear();
    std::set<unsigned> all;
    for (auto& mine : numbers) all.insert(mine.begin(), mine.end());
    EXPECT_EQ(all.size(), 40000u);
    EXPECT_FALSE(all.contains(0));
}

TEST(AutoreleasePool, ReleasesAnObjectOnceForEachAutorelease)
{
    int deaths = 0;
    auto* forgotten = autoreleased<Probe>([&] { ++deaths; });
    auto* kept = autoreleased<Probe>([&] { ++deaths; });
    kept->retain();
    kept->retain();
    kept->autorelease();
    EXPECT_EQ(forgotten->getReferenceCount(), 1u);
    endFrame();
    EXPECT_EQ(deaths, 1);
    EXPECT_EQ(kept->getReferenceCount(), 1u);
    kept->release();
    EXPECT_EQ(deaths, 2);
}

TEST(AutoreleasePool, KeepsObjectsThatADestructorAddsUntilTheNextFrame)
{
    int deaths = 0;
    autoreleased<Probe>([&] {
        for (int i = 0; i < 1000; ++i) autoreleased<Probe>([&] { ++deaths; });
        endFrame();   // has no effect, because the pool is already being emptied
    });
    endFrame();
    EXPECT_EQ(deaths, 0);
    endFrame();
    EXPECT_EQ(deaths, 1000);
}

TEST(AutoreleasePool, CanBeNested)
{
    auto* below = PoolManager::getInstance()->getCurrentPool();
    int deaths = 0;
    {
        AutoreleasePool pool("loading");
        EXPECT_EQ(PoolManager::getInstance()->getCurrentPool(), &pool);
        autoreleased<Probe>([&] { autoreleased<Probe>([&] { ++deaths; }); });
    }
    EXPECT_EQ(deaths, 1);
    EXPECT_EQ(PoolManager::getInstance()->getCurrentPool(), below);
}

TEST(PoolManager, CanBeUsedAfterItsDestruction)
{
    int deaths = 0;
    autoreleased<Probe>([&] { autoreleased<Probe>([&] { ++deaths; }); });
    PoolManager::destroyInstance();
    EXPECT_EQ(deaths, 1);
    autoreleased<Probe>([&] { ++deaths; });
    EXPECT_EQ(PoolManager::getInstance()->getCurrentPool()->getName(), "cc autorelease pool");
    endFrame();
    EXPECT_EQ(deaths, 2);
}

}
