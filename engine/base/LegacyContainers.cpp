#include "engine/base/LegacyContainers.h"

#include "engine/base/Value.h"

#include <cstdlib>
#include <cstring>

namespace cc {

__String* __String::create(const std::string& text) { return autoreleased<__String>(text); }

__String* __String::createWithData(const unsigned char* bytes, std::size_t length)
{
    if (!bytes) return nullptr;
    const auto* text = reinterpret_cast<const char*>(bytes);
    return create(std::string(text, strnlen(text, length)));
}

int __String::intValue() const { return Value(_string).asInt(); }

double __String::doubleValue() const { return Value(_string).asDouble(); }

bool __String::boolValue() const { return !_string.empty() && Value(_string).asBool(); }

int __String::compare(const char* text) const { return std::strcmp(getCString(), text); }

bool __String::isEqual(const Ref* object) const
{
    const auto* other = dynamic_cast<const __String*>(object);
    return other && other->_string == _string;
}

__Integer* __Integer::create(int value) { return autoreleased<__Integer>(value); }

__Bool* __Bool::create(bool value) { return autoreleased<__Bool>(value); }

__Array* __Array::createWithCapacity(std::ptrdiff_t capacity)
{
    auto* array = autoreleased<__Array>();
    constexpr std::ptrdiff_t limit = 1 << 20;   // a script may ask for any number; the array grows when it needs more
    array->_objects.reserve(capacity > 0 ? std::min(capacity, limit) : 7);
    return array;
}

__Array* __Array::createWithObject(Ref* object)
{
    auto* array = create();
    array->addObject(object);
    return array;
}

__Array* __Array::createWithArray(const __Array* other)
{
    auto* array = autoreleased<__Array>();
    array->_objects = other->_objects;
    return array;
}

Ref* __Array::getRandomObject() const
{
    return getObjectAtIndex(std::ptrdiff_t(double(count()) * std::rand() / (RAND_MAX + 1.0)));
}

bool __Array::isEqualToArray(const __Array* other) const
{
    return count() <= other->count() && std::equal(_objects.begin(), _objects.end(), other->_objects.begin());
}

void __Array::insertObject(Ref* object, std::ptrdiff_t index)
{
    if (has(index) || index == count()) _objects.insert(index, object);
}

void __Array::replaceObjectAtIndex(std::ptrdiff_t index, Ref* object, bool release)
{
    if (!has(index)) return;
    insertObject(object, index);
    removeObjectAtIndex(index + 1, release);
}

void __Array::exchangeObjectAtIndex(std::ptrdiff_t a, std::ptrdiff_t b)
{
    if (has(a) && has(b)) ccArraySwapObjectsAtIndexes(&_objects, a, b);
}

void __Array::reverseObjects()
{
    _objects.reorder([](auto& objects) { std::ranges::reverse(objects); });
}

void __Array::removeObjectAtIndex(std::ptrdiff_t index, bool release)
{
    if (has(index)) ccArrayRemoveObjectAtIndex(&_objects, index, release);
}

void __Array::fastRemoveObjectAtIndex(std::ptrdiff_t index)
{
    if (has(index)) ccArrayFastRemoveObjectAtIndex(&_objects, index);
}

__Array* __Array::clone() const
{
    auto* array = createWithCapacity(count());
    for (Ref* object : _objects)
        if (auto* clonable = dynamic_cast<Clonable*>(object)) array->addObject(clonable->clone());
    return array;
}

__Dictionary* __Dictionary::create() { return autoreleased<__Dictionary>(); }

__Dictionary* __Dictionary::clone() const
{
    auto* dictionary = create();
    for (auto& [key, object] : _objects)
        if (auto* clonable = dynamic_cast<Clonable*>(object)) dictionary->_objects.insert(key, clonable->clone());
    return dictionary;
}

}
