#pragma once

#include <utility>

namespace ccs {

/// Sets a flag while it lives, and is false when that was set already: `if (ReentryGuard first{_drawing}) ...`.
/// A script can let a bone show the very armature that it is part of, and what walks down through displays must end all
/// the same.
class ReentryGuard {
public:
    explicit ReentryGuard(bool& flag) : _flag(flag), _wasSet(std::exchange(flag, true)) {}
    ~ReentryGuard() { _flag = _wasSet; }
    ReentryGuard(const ReentryGuard&) = delete;

    explicit operator bool() const { return !_wasSet; }

private:
    bool& _flag;
    bool _wasSet;
};

}
