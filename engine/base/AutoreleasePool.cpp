#include "engine/base/AutoreleasePool.h"

namespace cc {

AutoreleasePool::AutoreleasePool(const std::string& name) : _name(name)
{
    _managedObjects.reserve(150);   // more than most frames need
    _releasing.reserve(150);
    PoolManager::getInstance()->push(this);
}

AutoreleasePool::~AutoreleasePool()
{
    while (!_managedObjects.empty()) clear();
    PoolManager::getInstance()->pop();
}

void AutoreleasePool::clear()
{
    if (!_releasing.empty()) return;   // called by a destructor, from the loop below
    _releasing.swap(_managedObjects);
    for (Ref* object : _releasing) object->release();
    _releasing.clear();
}

PoolManager* PoolManager::s_singleInstance = nullptr;

PoolManager* PoolManager::getInstance()
{
    if (!s_singleInstance) {
        s_singleInstance = new PoolManager;
        s_singleInstance->_bottom = std::make_unique<AutoreleasePool>("cc autorelease pool");
    }
    return s_singleInstance;
}

void PoolManager::destroyInstance()
{
    if (!s_singleInstance) return;
    // Empty the pool while the manager still exists, because destructors may autorelease other objects.
    s_singleInstance->_bottom.reset();
    delete std::exchange(s_singleInstance, nullptr);
}

}
