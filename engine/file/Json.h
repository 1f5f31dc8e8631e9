#pragma once

#include <rapidjson/document.h>

#include <string>
#include <string_view>

namespace cc {

/// Readers may follow a document's tree by recursion: none is nested deeper than this.
inline constexpr int maxJsonDepth = 256;

/// Fills the document with the first value of the text. False, with a line in the log and a null document, when that is
/// malformed or nested too deeply. Read it through DictionaryHelper: rapidjson's own getters trust the file.
bool parseJson(rapidjson::Document& document, std::string_view json, const std::string& name);

}
