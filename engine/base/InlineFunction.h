#pragma once

#include <cstddef>
#include <new>
#include <type_traits>
#include <utility>

namespace cc {

/// Like std::function<void()>, but it stores its captures inline and never allocates. It can be moved, but not copied.
template<std::size_t Capacity = 112> class InlineFunction {
public:
    InlineFunction() = default;
    template<class F>
    requires(!std::is_same_v<std::decay_t<F>, InlineFunction> && std::is_invocable_v<std::decay_t<F>&>)
        InlineFunction(F&& function)
    {
        using Function = std::decay_t<F>;
        static_assert(sizeof(Function) <= Capacity && alignof(Function) <= 16, "captures too much");
        new (_captures) Function(std::forward<F>(function));
        static constexpr Operations operations{
            [](void* self) { (*static_cast<Function*>(self))(); },
            [](void* to, void* from) { new (to) Function(std::move(*static_cast<Function*>(from))); },
            [](void* self) { static_cast<Function*>(self)->~Function(); },
        };
        _operations = &operations;
    }
    InlineFunction(InlineFunction&& other) noexcept : _operations(other._operations)
    {
        if (_operations) _operations->move(_captures, other._captures);
        other.clear();
    }
    InlineFunction& operator=(InlineFunction&& other) noexcept
    {
        if (this == &other) return *this;
        clear();
        return *new (this) InlineFunction(std::move(other));
    }
    ~InlineFunction() { clear(); }

    explicit operator bool() const { return _operations; }
    void operator()()
    {
        if (_operations) _operations->call(_captures);
    }

private:
    struct Operations {
        void (*call)(void*);
        void (*move)(void* to, void* from);
        void (*destroy)(void*);
    };
    void clear()
    {
        const auto* operations = std::exchange(_operations, nullptr);
        if (operations) operations->destroy(_captures);
    }

    const Operations* _operations = nullptr;
    alignas(16) std::byte _captures[Capacity];
};

}
