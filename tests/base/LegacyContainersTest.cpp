#include "engine/base/LegacyContainers.h"

#include <gtest/gtest.h>

namespace cc {

namespace {

std::string textOf(const __Array* array)
{
    std::string text;
    for (std::ptrdiff_t i = 0; i < array->count(); ++i)
        text += dynamic_cast<__String*>(array->getObjectAtIndex(i))->getCString();
    return text;
}

__Array* arrayOf(std::string_view letters)
{
    auto* array = __Array::create();
    for (char letter : letters) array->addObject(__String::create(std::string(1, letter)));
    return array;
}

}

TEST(LegacyString, ConvertsToNumbersAndBooleans)
{
    EXPECT_EQ(__String::create("12abc")->intValue(), 12);
    EXPECT_EQ(__String::create("-1")->uintValue(), 4294967295u);
    EXPECT_EQ(__String::create(" 2.5x")->doubleValue(), 2.5);
    for (auto [text, value] : {std::pair("", false), {"0", false}, {"false", false}, {"False", true}, {"00", true}})
        EXPECT_EQ(__String::create(text)->boolValue(), value) << text;

    const unsigned char bytes[] = {'a', 'b', 0, 'c'};
    EXPECT_STREQ(__String::createWithData(bytes, 1)->getCString(), "a");
    EXPECT_EQ(__String::createWithData(bytes, 4)->length(), 2u);
    EXPECT_EQ(__String::createWithData(nullptr, 4), nullptr);
    EXPECT_TRUE(__String::create("a")->isEqual(__String::create("a")));
    EXPECT_FALSE(__String::create("1")->isEqual(__Integer::create(1)));
}

TEST(LegacyArray, InsertsReplacesAndRemovesObjects)
{
    auto* array = arrayOf("abcde");
    auto change = [&](auto change) {
        change();
        return textOf(array);
    };
    EXPECT_EQ(change([&] { array->reverseObjects(); }), "edcba");
    EXPECT_EQ(change([&] { array->insertObject(__String::create("x"), 1); }), "exdcba");
    EXPECT_EQ(change([&] { array->replaceObjectAtIndex(0, __String::create("y")); }), "yxdcba");
    EXPECT_EQ(change([&] { array->exchangeObject(array->getObjectAtIndex(0), array->getLastObject()); }), "axdcby");
    EXPECT_EQ(change([&] { array->removeObjectAtIndex(1); }), "adcby");
    EXPECT_EQ(change([&] { array->fastRemoveObjectAtIndex(1); }), "aycb");
    EXPECT_EQ(change([&] { array->removeLastObject(); }), "ayc");
    EXPECT_EQ(change([&] { array->addObjectsFromArray(array); }), "aycayc");
    EXPECT_EQ(change([&] { array->removeObjectsInArray(array); }), "");
    EXPECT_EQ(array->getLastObject(), nullptr);
    EXPECT_EQ(array->getRandomObject(), nullptr);
}

TEST(LegacyArray, IgnoresInvalidIndices)
{
    auto* array = arrayOf("ab");
    for (std::ptrdiff_t index : {-1, 3, 1 << 30}) {
        EXPECT_EQ(array->getObjectAtIndex(index), nullptr);
        array->insertObject(array, index);
        array->replaceObjectAtIndex(index, array);
        array->removeObjectAtIndex(index);
        array->fastRemoveObjectAtIndex(index);
        array->exchangeObjectAtIndex(0, index);
    }
    EXPECT_EQ(textOf(array), "ab");
    EXPECT_EQ(__Array::createWithCapacity(4294967295)->count(), 0);
}

TEST(LegacyArray, CanRemoveAnObjectWithoutReleasingIt)
{
    const auto object = makeRef<__Integer>(1);
    auto* array = __Array::createWithObject(object);
    array->removeLastObject(false);
    EXPECT_EQ(object->getReferenceCount(), 2u);
    object->release();
}

TEST(LegacyArray, CanBeComparedCopiedAndCloned)
{
    auto* array = arrayOf("ab");
    auto* copy = __Array::createWithArray(array);
    EXPECT_TRUE(copy->isEqualToArray(array));
    copy->addObject(__Integer::create(5));
    EXPECT_TRUE(array->isEqualToArray(copy));
    EXPECT_FALSE(copy->isEqualToArray(array));

    const auto* clone = copy->clone();   // a number cannot be cloned
    EXPECT_EQ(textOf(clone), "ab");
    EXPECT_FALSE(clone->isEqualToArray(array));
}

TEST(LegacyArray, SupportsCFunctions)
{
    const auto object = makeRef<__Integer>(1), other = makeRef<__Integer>(2);
    _ccArray* array = ccArrayNew(0);
    ccArrayEnsureExtraCapacity(array, 8);
    EXPECT_EQ(array->capacity(), 14);
    for (auto& added : {object, other, other}) ccArrayAppendObject(array, added);
    ccArrayFastRemoveObject(array, object);
    ccArrayRemoveObject(array, object);
    ccArrayRemoveObject(array, other, false);
    other->release();
    EXPECT_EQ(array->size(), 1);
    ccArrayFree(array);
    EXPECT_FALSE(array);
    EXPECT_EQ(object->getReferenceCount() + other->getReferenceCount(), 2u);
}

TEST(LegacyContainers, AcceptVisitors)
{
    struct : DataVisitor {
        void visit(const __String* text) override { seen += text->getCString(); }
        void visit(const __Array* array) override { seen += std::to_string(array->count()); }
        void visit(const __Dictionary* dictionary) override { seen += std::to_string(dictionary->count()); }
        std::string seen;
    } visitor;
    __String::create("text ")->acceptVisitor(visitor);
    arrayOf("ab")->acceptVisitor(visitor);
    __Dictionary::create()->acceptVisitor(visitor);
    EXPECT_EQ(visitor.seen, "text 20");
}

TEST(LegacyDictionary, FindsObjectsByStringOrIntegerKeys)
{
    auto* dictionary = __Dictionary::create();
    const auto old = makeRef<__Integer>(1);
    const std::string longKey(1000, 'k');
    dictionary->setObject(old, longKey);
    dictionary->setObject(old, longKey);
    EXPECT_EQ(dictionary->objectForKey(longKey), old);
    EXPECT_EQ(old->getReferenceCount(), 2u);

    dictionary->setObject(__String::create("new"), longKey);
    EXPECT_EQ(old->getReferenceCount(), 1u);
    EXPECT_EQ(dictionary->count(), 1);
    EXPECT_TRUE(dictionary->clone()->objectForKey(longKey));
    dictionary->removeObjectForKey(longKey);
    EXPECT_EQ(dictionary->objectForKey(longKey), nullptr);

    dictionary->setObject(old, 7);
    EXPECT_EQ(dictionary->objectForKey(7), old);
}

}
