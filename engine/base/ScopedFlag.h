#pragma once

#include <utility>

namespace cc {

/// Sets a flag while it lives, and gives it back its value.
///
/// What walks down through nodes asks `wasSet` whether it came back to where it is already: a script can move an armature
/// below a node that one of its bones shows, or let a node be clipped by what it lies in.
class ScopedFlag {
public:
    explicit ScopedFlag(bool& flag) : _flag(flag), _wasSet(std::exchange(flag, true)) {}
    ~ScopedFlag() { _flag = _wasSet; }
    ScopedFlag(const ScopedFlag&) = delete;

    bool wasSet() const { return _wasSet; }

private:
    bool& _flag;
    bool _wasSet;
};

}
