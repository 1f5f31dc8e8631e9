#pragma once

#include "engine/base/Ref.h"

#include <functional>

/// An object that calls a function when it is destroyed.
class Probe : public cc::Ref {
public:
    Probe() = default;
    explicit Probe(std::function<void()> onDeath) : _onDeath(std::move(onDeath)) {}
    ~Probe() override
    {
        if (_onDeath) _onDeath();
    }

private:
    std::function<void()> _onDeath;
};
