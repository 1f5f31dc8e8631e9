#pragma once

#include "engine/file/Json.h"

#include <optional>

namespace sp {

/// Looks at a value by the rules of skeleton files: keys match in any letter case, a default stands only for what is
/// missing, and a value of the wrong type reads as 0 or as nothing.
class Json : public cc::Json {
public:
    Json(cc::Json json) : cc::Json(json) {}

    Json getItem(const char* key) const;
    std::optional<std::string> getString(const char* key) const;
    float getFloat(const char* key, float missing = 0) const;
    int getInt(const char* key, int missing = 0) const;   // true is 1
};

}
