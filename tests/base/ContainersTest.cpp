#include "engine/base/Map.h"
#include "tests/base/Probe.h"

#include <gtest/gtest.h>

namespace cc {

namespace {

RefPtr<Probe> makeProbe(std::function<void()> onDeath = {}) { return makeRef<Probe>(std::move(onDeath)); }

}

TEST(Vector, RetainsAnObjectForEachElement)
{
    const auto a = makeProbe(), b = makeProbe();
    Vector<Ref*> objects{a, b, a, a};
    EXPECT_EQ(a->getReferenceCount(), 4u);

    objects.eraseObject(a);
    EXPECT_EQ(objects.front(), b);
    EXPECT_EQ(a->getReferenceCount(), 3u);
    {
        Vector<Ref*> copy = objects;
        copy.pushBack(copy);
        EXPECT_EQ(copy.size(), 6);
        EXPECT_EQ(a->getReferenceCount(), 7u);
        copy = objects = std::move(copy);
    }
    EXPECT_EQ(objects.size(), 6);
    objects.eraseObject(a, true);
    EXPECT_EQ(a->getReferenceCount(), 1u);
    objects.clear();
    EXPECT_EQ(b->getReferenceCount(), 1u);
    EXPECT_GE(objects.capacity(), 6);
}

TEST(Vector, ContainsNoDestroyedObjectsDuringADestructor)
{
    Vector<Ref*> objects;
    const auto look = [&] {
        for (Ref* object : objects) EXPECT_GT(object->getReferenceCount(), 0u);
    };
    const auto fill = [&] {
        for (int i = 0; i < 4; ++i) objects.pushBack(makeProbe(look));
    };
    fill();
    objects.erase(1);
    EXPECT_EQ(objects.size(), 3);
    objects.clear();
    fill();
    objects = {};

    objects.pushBack(makeProbe([&] { objects.pushBack(makeProbe()); }));
    objects.clear();
    EXPECT_EQ(objects.size(), 1);   // objects that were added during `clear` stay
}

TEST(Map, RetainsItsValuesWhenTheyAreReplaced)
{
    int deaths = 0;
    Map<std::string, Probe*> map;
    map.insert("a", makeProbe([&] { ++deaths; }));
    map.insert("a", map.at("a"));
    EXPECT_EQ(deaths, 0);
    EXPECT_EQ(map.at("a")->getReferenceCount(), 1u);

    const auto other = makeProbe();
    map.insert("a", other);
    EXPECT_EQ(deaths, 1);
    EXPECT_EQ(map.size(), 1);
    EXPECT_EQ(map.erase("b"), 0u);
    EXPECT_EQ(map.at("b"), nullptr);
    {
        const auto copy = map;
        EXPECT_EQ(other->getReferenceCount(), 3u);
    }
    EXPECT_EQ(map.erase("a"), 1u);
    EXPECT_EQ(other->getReferenceCount(), 1u);
}

}
