#pragma once

#include "script/bind/bind.h"

#include <memory>

namespace script {

/// A result that belongs to its Lua value, unlike all other objects: it is destroyed when that value is collected. It
/// must have no other owners, and is never given to Lua again.
struct Collected {
    std::unique_ptr<Object> object;
};
int give(Lua&, Collected&&);

}
