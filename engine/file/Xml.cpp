#include "engine/file/Xml.h"

#include "engine/base/Log.h"
#include "platform/Platform.h"

namespace cc {

bool parseXml(tinyxml2::XMLDocument& document, std::string_view xml, const std::string& name)
{
    if (document.Parse(xml.data(), xml.size()) == tinyxml2::XML_SUCCESS) return true;
    log("%s, line %d: malformed XML", name.c_str(), document.ErrorLineNum());
    return false;
}

bool writeXml(std::string_view xml, const std::string& path)
{
    return platform::writeFile(path, {reinterpret_cast<const std::uint8_t*>(xml.data()), xml.size()});
}

}
