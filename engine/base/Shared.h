#pragma once

#include "engine/base/Caches.h"
#include "engine/base/Ref.h"

#include <concepts>

namespace cc {

/// Base of a T of which the engine has one: made when it is first asked for, gone with the engine or when a game ends it,
/// and made anew when it is asked for again. A T with a `purge` is told when memory is short.
template<class T> class Shared {
public:
    static T* getInstance()
    {
        if (!s_instance) {
            s_instance = new T;
            if (!std::exchange(s_isRegistered, true)) enroll();
        }
        return s_instance;
    }
    static void destroyInstance()
    {
        T* old = std::exchange(s_instance, nullptr);   // first out of reach: its end may ask for the next one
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
