#pragma once

#include "engine/base/Vector.h"

#include <unordered_map>

namespace cc {

/// Like std::unordered_map, but owns a reference to each object: `Map<std::string, SpriteFrame*>`.
template<class K, class V> class Map {
public:
    using Data = std::unordered_map<K, V>;
    using iterator = typename Data::iterator;
    using const_iterator = typename Data::const_iterator;

    Map() { static_assert(RefPointer<V>); }
    Map(const Map& other) : _data(other._data)
    {
        for (auto& [key, object] : _data) object->retain();
    }
    Map(Map&& other) noexcept : _data(std::move(other._data)) { other._data.clear(); }
    Map& operator=(Map other) noexcept
    {
        _data.swap(other._data);
        return *this;
    }
    ~Map() { clear(); }

    void insert(const K& key, V object)
    {
        object->retain();
        auto [entry, added] = _data.try_emplace(key, object);
        if (added) return;
        const V former = std::exchange(entry->second, object);
        former->release();
    }
    std::size_t erase(const K& key)
    {
        auto found = _data.find(key);
        if (found == _data.end()) return 0;
        erase(found);
        return 1;
    }
    iterator erase(const_iterator position)
    {
        V object = position->second;
        auto next = _data.erase(position);
        object->release();
        return next;
    }
    void clear()
    {
        for (auto& [key, object] : std::exchange(_data, {})) object->release();
    }

    V at(const K& key) const   // null when there is none
    {
        auto found = _data.find(key);
        return found == _data.end() ? nullptr : found->second;
    }
    std::vector<K> keys() const
    {
        std::vector<K> keys;
        for (auto& [key, object] : _data) keys.push_back(key);
        return keys;
    }
    std::ptrdiff_t size() const { return _data.size(); }
    bool empty() const { return _data.empty(); }
    void reserve(std::size_t capacity) { _data.reserve(capacity); }
    const_iterator find(const K& key) const { return _data.find(key); }
    const_iterator begin() const { return _data.begin(); }
    const_iterator end() const { return _data.end(); }

private:
    Data _data;
};

}
