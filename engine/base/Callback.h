#pragma once

#include <concepts>
#include <cstddef>
#include <functional>
#include <memory>

namespace cc {

/// The number of functions that were removed so far, for example by assigning an empty callback. If a script passes nil
/// instead of a function, and this number stays the same, the name of the function is probably misspelt.
inline std::size_t removedFunctions = 0;

template<class Signature> class Callback;

/// Stores a function that a game sets, such as the listener of a button. Unlike in a std::function, the function may
/// replace itself or destroy its owner while it runs, because each call keeps it alive. An empty callback does nothing
/// and returns Result().
template<class Result, class... A> class Callback<Result(A...)> {
public:
    using Function = std::function<Result(A...)>;

    Callback() = default;
    template<std::convertible_to<Function> F>
    requires(!std::derived_from<std::remove_cvref_t<F>, Callback>) Callback(F&& function)
    {
        if (Function stored(std::forward<F>(function)); stored)
            _function = std::make_shared<const Function>(std::move(stored));
    }
    Callback(const Callback&) = default;
    Callback(Callback&&) = default;
    Callback& operator=(Callback other)
    {
        if (_function && !other) ++removedFunctions;
        _function.swap(other._function);
        return *this;
    }

    explicit operator bool() const { return bool(_function); }
    Result operator()(A... arguments) const
    {
        const auto function = _function;   // copying only the pointer allocates no memory
        return function ? (*function)(std::forward<A>(arguments)...) : Result();
    }

private:
    std::shared_ptr<const Function> _function;
};

}
