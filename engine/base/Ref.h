#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <utility>

namespace cc {

/// Something that scripts can hold. The script engine is told when it dies, so that no script reaches a dead object.
class ScriptObject {
public:
    ScriptObject() = default;
    ScriptObject(const ScriptObject&) {}
    ScriptObject& operator=(const ScriptObject&) { return *this; }
    virtual ~ScriptObject();

    int mutable _scriptID = 0;   // the script engine's own mark; 0 until a script first sees the object
};

/// Base of every object that is shared by pointer: it counts its owners and dies with the last one.
class Ref : public ScriptObject {
public:
    Ref() : _objectID(uObjectCount.fetch_add(1, std::memory_order_relaxed) + 1) {}
    Ref(const Ref&) : Ref() {}
    Ref& operator=(const Ref&) { return *this; }

    void retain() const { ++_referenceCount; }
    void release() const
    {
        if (--_referenceCount == 0) delete this;
    }
    Ref* autorelease();   // gives up one reference when the frame ends
    unsigned getReferenceCount() const { return _referenceCount; }
    unsigned getObjectID() const { return _objectID; }   // never given twice, unlike an address
    std::weak_ptr<void> watchLife() const;               // expires with the object; see WeakPtr

private:
    unsigned mutable _referenceCount = 1;
    unsigned _objectID;
    std::shared_ptr<void> mutable _life;   // null until somebody watches
    static std::atomic<unsigned> uObjectCount;
};

/// Owns one reference to an object.
template<class T> class RefPtr {
public:
    RefPtr() = default;
    RefPtr(std::nullptr_t) {}
    RefPtr(T* object) : _object(object)
    {
        if (_object) _object->retain();
    }
    RefPtr(const RefPtr& other) : RefPtr(other._object) {}
    RefPtr(RefPtr&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
    template<class U> RefPtr(const RefPtr<U>& other) : RefPtr(other.get()) {}
    ~RefPtr()
    {
        if (_object) _object->release();
    }
    RefPtr& operator=(RefPtr other) noexcept   // the old object goes last: it may be what kept the new one alive
    {
        std::swap(_object, other._object);
        return *this;
    }

    /// Takes over the reference that the caller owns, such as that of `new`.
    static RefPtr adopt(T* object)
    {
        RefPtr owner;
        owner._object = object;
        return owner;
    }

    T* get() const { return _object; }
    operator T*() const { return _object; }
    T* operator->() const { return _object; }
    T& operator*() const { return *_object; }

private:
    T* _object = nullptr;
};

/// A new T that no pool knows of, so that any thread may make it.
template<class T, class... A> RefPtr<T> makeRef(A&&... a)
{
    return RefPtr<T>::adopt(new T(std::forward<A>(a)...));
}

/// A new T that dies with the frame unless somebody keeps it.
template<class T, class... A> T* autoreleased(A&&... a)
{
    auto* object = new T(std::forward<A>(a)...);
    object->autorelease();
    return object;
}

/// What every `create` does: makes a T, lets `init` fill it, and hands it to the current pool. Null when init says false.
template<class T, class Init> T* create(Init&& init)
{
    auto object = makeRef<T>();
    if (!init(*object)) return nullptr;
    object->retain();
    object->autorelease();
    return object;
}

/// The same for a plain `init` with these arguments.
template<class T, class... A> T* createWithInit(A&&... a)
{
    return create<T>([&](T& object) { return object.init(std::forward<A>(a)...); });
}

}
