#pragma once

#include "engine/base/Ref.h"

#include <memory>
#include <string>
#include <vector>

namespace cc {

/// Keeps objects until the end of the frame, so that a function can return a new object that nobody owns yet.
class AutoreleasePool {
public:
    explicit AutoreleasePool(const std::string& name);
    ~AutoreleasePool();
    AutoreleasePool(const AutoreleasePool&) = delete;

    void addObject(Ref* object) { _managedObjects.push_back(object); }
    void clear();   // objects that destructors add meanwhile stay until the next call
    const std::string& getName() const { return _name; }

private:
    std::vector<Ref*> _managedObjects, _releasing;   // swapped by clear, so that both keep their capacity
    std::string _name;
};

/// The stack of pools. It always contains at least one.
class PoolManager {
public:
    static PoolManager* getInstance();
    static void destroyInstance();

    AutoreleasePool* getCurrentPool() const { return _poolStack.back(); }
    void push(AutoreleasePool* pool) { _poolStack.push_back(pool); }
    void pop() { _poolStack.pop_back(); }

private:
    std::vector<AutoreleasePool*> _poolStack;
    std::unique_ptr<AutoreleasePool> _bottom;
    static PoolManager* s_singleInstance;
};

}
