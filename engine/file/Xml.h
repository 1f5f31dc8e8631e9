#pragma once

#include <tinyxml2.h>

#include <string>
#include <string_view>

namespace cc {

/// Fills the document. False, with a line in the log, when the text is malformed.
bool parseXml(tinyxml2::XMLDocument& document, std::string_view xml, const std::string& name);

/// Writes a whole file or leaves the old one.
bool writeXml(std::string_view xml, const std::string& path);

}
