#pragma once

#include "engine/base/Vector.h"

// C-style array functions of the older interface. They don't check indices.
namespace cc {

using _ccArray = Vector<Ref*>;          // owns its objects
using _ccCArray = std::vector<void*>;   // doesn't own its elements

inline _ccArray* ccArrayNew(std::ptrdiff_t capacity) { return new _ccArray(capacity > 0 ? capacity : 7); }
inline void ccArrayFree(_ccArray*& array) { delete std::exchange(array, nullptr); }
inline void ccArrayRemoveAllObjects(_ccArray* array) { array->clear(); }

inline void ccArrayDoubleCapacity(_ccArray* array)
{
    array->reserve(std::max<std::ptrdiff_t>(2 * array->capacity(), 1));
}
inline void ccArrayEnsureExtraCapacity(_ccArray* array, std::ptrdiff_t extra)
{
    while (array->capacity() < array->size() + extra) ccArrayDoubleCapacity(array);
}
inline void ccArrayShrink(_ccArray* array)
{
    array->reorder([](auto& objects) { objects.shrink_to_fit(); });
    array->reserve(1);
}

inline std::ptrdiff_t ccArrayGetIndexOfObject(const _ccArray* array, Ref* object) { return array->getIndex(object); }
inline bool ccArrayContainsObject(const _ccArray* array, Ref* object) { return array->contains(object); }

inline void ccArrayAppendObject(_ccArray* array, Ref* object) { array->pushBack(object); }
inline void ccArrayAppendObjectWithResize(_ccArray* array, Ref* object) { array->pushBack(object); }
inline void ccArrayAppendArray(_ccArray* array, const _ccArray* more) { array->pushBack(*more); }
inline void ccArrayAppendArrayWithResize(_ccArray* array, const _ccArray* more) { array->pushBack(*more); }
inline void ccArrayInsertObjectAtIndex(_ccArray* array, Ref* object, std::ptrdiff_t index)
{
    array->insert(index, object);
}
inline void ccArraySwapObjectsAtIndexes(_ccArray* array, std::ptrdiff_t a, std::ptrdiff_t b)
{
    array->reorder([=](auto& objects) { std::swap(objects[a], objects[b]); });
}

/// If releaseObj is false, the caller takes over the array's reference to the object.
inline void ccArrayRemoveObjectAtIndex(_ccArray* array, std::ptrdiff_t index, bool releaseObj = true)
{
    if (!releaseObj) array->at(index)->retain();
    array->erase(index);
}
inline void ccArrayRemoveObject(_ccArray* array, Ref* object, bool releaseObj = true)
{
    if (array->contains(object)) ccArrayRemoveObjectAtIndex(array, array->getIndex(object), releaseObj);
}
inline void ccArrayRemoveArray(_ccArray* array, const _ccArray* others)
{
    for (Ref* object : _ccArray(*others)) array->eraseObject(object);   // copied, because `others` may be this array
}
/// Moves the last object to the index of the removed one, so the order changes.
inline void ccArrayFastRemoveObjectAtIndex(_ccArray* array, std::ptrdiff_t index)
{
    ccArraySwapObjectsAtIndexes(array, index, array->size() - 1);
    array->erase(array->size() - 1);
}
inline void ccArrayFastRemoveObject(_ccArray* array, Ref* object)
{
    if (array->contains(object)) ccArrayFastRemoveObjectAtIndex(array, array->getIndex(object));
}

inline _ccCArray* ccCArrayNew(std::ptrdiff_t capacity)
{
    auto* array = new _ccCArray;
    array->reserve(capacity > 0 ? capacity : 7);
    return array;
}
inline void ccCArrayFree(_ccCArray* array) { delete array; }
inline void ccCArrayInsertValueAtIndex(_ccCArray* array, void* value, std::ptrdiff_t index)
{
    array->insert(array->begin() + index, value);
}
inline void ccCArrayRemoveValueAtIndex(_ccCArray* array, std::ptrdiff_t index) { array->erase(array->begin() + index); }

}
