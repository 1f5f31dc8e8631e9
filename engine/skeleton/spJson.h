#pragma once

#include "engine/file/Json.h"

#include <optional>

namespace sp {

/// Strict JSON for a text by the laxer rules of the editor's own reader: what it doesn't know as an escape stands for
/// itself, strings may hold bare control characters, numbers may begin with zeros, all bytes up to the space are blanks,
/// and half a surrogate pair is nothing.
std::string toStrictJson(std::string_view text);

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
