#pragma once

#include "engine/base/Caches.h"
#include "engine/base/Ref.h"

#include <concepts>

namespace cc {

/// Base class of singletons. getInstance creates the instance when there is none, also after destroyInstance. The
/// instance is destroyed with the engine. If T has a function `purge`, it is called when memory is low.
template<class T> class Shared {
public:
    static T* getInstance()
    {
        if (!s_instance) {
            s_instance = new T;
            if (!s_isRegistered) enroll();
        }
        return s_instance;
    }
    static void destroyInstance()
    {
        // Reset first, because the destructor may call getInstance, which then makes a new instance.
        T* old = std::exchange(s_instance, nullptr);
        if constexpr (std::derived_from<T, Ref>) {
            if (old) old->release();
        } else {
            delete old;
        }
    }

protected:
    Shared() = default;
    Shared(const Shared&) = delete;
    ~Shared() = default;

    static inline T* s_instance = nullptr;

private:
    static void enroll()
    {
        s_isRegistered = true;
        if constexpr (requires(T & instance) { instance.purge(); }) {
            caches::onPurge([] {
                if (s_instance) s_instance->purge();
            });
        }
        caches::onEnd([] {
            s_isRegistered = false;
            T::destroyInstance();
        });
    }

    static inline bool s_isRegistered = false;
};

}
