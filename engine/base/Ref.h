#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <utility>

namespace cc {

/// Base class of objects that scripts can hold. Notifies the script engine when the object is destroyed, so that no
/// script uses it afterwards.
class ScriptObject {
public:
    ScriptObject() = default;
    ScriptObject(const ScriptObject&) {}
    ScriptObject& operator=(const ScriptObject&) { return *this; }
    virtual ~ScriptObject();

    int mutable _scriptID = 0;   // ID that the script engine assigns; 0 until a script first gets the object
};

/// Base class of reference-counted objects. An object is deleted when its last reference is released.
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
    Ref* autorelease();   // releases one reference at the end of the frame
    unsigned getReferenceCount() const { return _referenceCount; }
    unsigned getObjectID() const { return _objectID; }   // unique; unlike an address, never reused
    std::weak_ptr<void> watchLife() const;               // expires with the object; see WeakPtr

private:
    unsigned mutable _referenceCount = 1;
    unsigned _objectID;
    std::shared_ptr<void> mutable _life;   // null until watchLife is called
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
    RefPtr& operator=(RefPtr other) noexcept   // the old object is released last, because it may own the new one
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

/// Creates a T without the autorelease pool, so any thread may call this.
template<class T, class... A> RefPtr<T> makeRef(A&&... a) { return RefPtr<T>::adopt(new T(std::forward<A>(a)...)); }

/// Creates a T that is released at the end of the frame. Retain it to keep it.
template<class T, class... A> T* autoreleased(A&&... a)
{
    auto* object = new T(std::forward<A>(a)...);
    object->autorelease();
    return object;
}

/// Implements the static `create` functions: makes a T, calls `init` with it, and adds it to the autorelease pool.
/// Returns null when `init` returns false.
template<class T, class Init> T* create(Init&& init)
{
    auto object = makeRef<T>();
    if (!init(*object)) return nullptr;
    object->retain();
    object->autorelease();
    return object;
}

/// Like `create`, but calls T::init with these arguments.
template<class T, class... A> T* createWithInit(A&&... a)
{
    return create<T>([&](T& object) { return object.init(std::forward<A>(a)...); });
}

}
