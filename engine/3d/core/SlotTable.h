#pragma once

#include <utility>
#include <vector>

namespace H3D {

/// Gives each pointer a handle, starting at 1. The handle that was freed last is reused first.
template<class Pointer> class SlotTable {
public:
    int add(Pointer pointer)
    {
        if (_free.empty()) {
            _slots.push_back(std::move(pointer));
            return int(_slots.size());
        }
        const int handle = _free.back();
        _free.pop_back();
        _slots[handle - 1] = std::move(pointer);
        return handle;
    }
    void remove(int handle)
    {
        _slots[handle - 1] = nullptr;
        _free.push_back(handle);
    }

    /// Null for an invalid handle.
    auto* find(int handle) const
    {
        return unsigned(handle) - 1 < _slots.size() && _slots[handle - 1] ? &*_slots[handle - 1] : nullptr;
    }
    std::size_t size() const { return _slots.size() - _free.size(); }
    const std::vector<Pointer>& slots() const { return _slots; }   // the free ones are null

private:
    std::vector<Pointer> _slots;
    std::vector<int> _free;
};

}
