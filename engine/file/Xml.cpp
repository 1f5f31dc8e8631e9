#include "engine/file/Xml.h"

#include "engine/base/Log.h"
#include "platform/Platform.h"

#include <cerrno>
#include <cstring>

namespace cc {

bool parseXml(tinyxml2::XMLDocument& document, std::string_view xml, const std::string& name)
{
    if (document.Parse(xml.data(), xml.size()) == tinyxml2::XML_SUCCESS) return true;
    log("%s, line %d: malformed XML", name.c_str(), document.ErrorLineNum());
    return false;
}

bool writeXml(std::string_view xml, const std::string& path)
{
    if (platform::writeFile(path, {reinterpret_cast<const std::uint8_t*>(xml.data()), xml.size()})) return true;
    log("%s: %s", path.c_str(), std::strerror(errno));
    return false;
}

}
