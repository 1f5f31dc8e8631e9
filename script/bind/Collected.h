#pragma once

#include "script/bind/bind.h"

#include <memory>

namespace script {

/// A result that is owned by its Lua value, unlike all other objects. It is destroyed when the garbage collector frees
/// that value. It must have no other owners, and must not be given to Lua a second time.
struct Collected {
    std::unique_ptr<Object> object;
};
int give(Lua&, Collected&&);

}
