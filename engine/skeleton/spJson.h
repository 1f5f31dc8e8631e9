#pragma once

#include "engine/file/Json.h"

#include <optional>

namespace sp {

/// Converts a text to strict JSON. It follows the rules of the editor's own reader: an unknown escape stands for its
/// character, strings may contain control characters, numbers may begin with zeros, all bytes up to the space are white
/// space, and half a surrogate pair is dropped.
std::string toStrictJson(std::string_view text);

/// A JSON value by the rules of skeleton files. Upper and lower case of keys doesn't matter. A default applies only to
/// a missing key. A value of the wrong type reads as 0 or as none.
class Json : public cc::Json {
public:
    Json(cc::Json json) : cc::Json(json) {}

    Json getItem(const char* key) const;
    std::optional<std::string> getString(const char* key) const;
    float getFloat(const char* key, float missing = 0) const;
    int getInt(const char* key, int missing = 0) const;   // true is 1
};

}
