#pragma once

#include <tinyxml2.h>

#include <string>
#include <string_view>

namespace cc {

/// Parses a text into the document. If it is malformed, logs an error under `name` and returns false.
bool parseXml(tinyxml2::XMLDocument& document, std::string_view xml, const std::string& name);

/// Writes a whole file. If that fails, the old file stays, and the error is logged.
bool writeXml(std::string_view xml, const std::string& path);

}
