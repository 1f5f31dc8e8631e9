#pragma once

#include "engine/base/Ref.h"

#include <algorithm>
#include <concepts>
#include <type_traits>
#include <vector>

namespace cc {

template<class T>
concept RefPointer = std::is_pointer_v<T> && std::derived_from<std::remove_pointer_t<T>, Ref>;

/// Like std::vector, but owns a reference to each object: `Vector<Node*>`. An object is removed from the array before
/// it is released, so that a destructor that reads the array finds only living objects.
template<class T> class Vector {
public:
    using value_type = T;
    using iterator = typename std::vector<T>::iterator;
    using const_iterator = typename std::vector<T>::const_iterator;

    Vector() { static_assert(RefPointer<T>); }
    explicit Vector(std::ptrdiff_t capacity) : Vector() { reserve(capacity); }
    Vector(std::initializer_list<T> objects) : _data(objects) { retainAll(); }
    Vector(const Vector& other) : _data(other._data) { retainAll(); }
    Vector(Vector&& other) noexcept : _data(std::move(other._data)) { other._data.clear(); }
    Vector& operator=(Vector other) noexcept
    {
        _data.swap(other._data);
        return *this;
    }
    ~Vector() { clear(); }

    void pushBack(T object)
    {
        _data.push_back(object);
        object->retain();
    }
    void pushBack(const Vector& other)
    {
        for (T object : Vector(other)) pushBack(object);
    }
    void insert(std::ptrdiff_t index, T object)
    {
        _data.insert(_data.begin() + index, object);
        object->retain();
    }
    iterator erase(std::ptrdiff_t index) { return erase(_data.begin() + index); }
    iterator erase(iterator position)
    {
        auto removed = RefPtr<std::remove_pointer_t<T>>::adopt(*position);
        auto index = position - _data.begin();
        _data.erase(position);
        removed = nullptr;
        return _data.begin() + std::min<std::ptrdiff_t>(index, size());   // a destructor may have removed more
    }
    void eraseObject(T object, bool removeAll = false)
    {
        RefPtr keep(object);
        do {
            const auto found = find(object);
            if (found == end()) return;
            erase(found);
        } while (removeAll);
    }
    void clear()
    {
        auto removed = std::exchange(_data, {});
        for (T object : removed) object->release();
        if (_data.empty()) {   // keep the capacity, unless a destructor has added objects
            removed.clear();
            _data.swap(removed);
        }
    }

    T at(std::ptrdiff_t index) const { return _data[index]; }
    T operator[](std::ptrdiff_t index) const { return _data[index]; }
    T front() const { return _data.front(); }
    T back() const { return _data.back(); }
    std::ptrdiff_t getIndex(T object) const   // -1 if the array doesn't contain it
    {
        auto found = std::find(begin(), end(), object);
        return found == end() ? -1 : found - begin();
    }
    bool contains(T object) const { return getIndex(object) != -1; }
    std::ptrdiff_t size() const { return _data.size(); }
    bool empty() const { return _data.empty(); }
    std::ptrdiff_t capacity() const { return _data.capacity(); }
    void reserve(std::ptrdiff_t capacity) { _data.reserve(capacity); }

    /// Calls `order` with the underlying std::vector, to change the order of its elements. It must not add or remove
    /// any.
    template<class Order> void reorder(Order&& order) { order(_data); }

    iterator begin() { return _data.begin(); }
    iterator end() { return _data.end(); }
    const_iterator begin() const { return _data.begin(); }
    const_iterator end() const { return _data.end(); }
    auto rbegin() const { return _data.rbegin(); }
    auto rend() const { return _data.rend(); }

private:
    iterator find(T object) { return std::find(begin(), end(), object); }
    void retainAll()
    {
        for (T object : _data) object->retain();
    }

    std::vector<T> _data;
};

/// The element, or null for an index outside of the array.
template<class T> T elementAt(const Vector<T>& objects, std::ptrdiff_t index)
{
    return index >= 0 && index < objects.size() ? objects[index] : nullptr;
}

}
