#include "engine/file/SAXParser.h"

#include "engine/file/FileUtils.h"
#include "engine/file/Xml.h"

namespace cc {

namespace {

void report(const tinyxml2::XMLNode& parent, SAXDelegator& delegator)
{
    for (auto* node = parent.FirstChild(); node; node = node->NextSibling()) {
        if (node->ToText()) delegator.textHandler(node->Value());
        const auto* element = node->ToElement();
        if (!element) continue;

        ValueMap attributes;
        for (auto* attribute = element->FirstAttribute(); attribute; attribute = attribute->Next())
            attributes[attribute->Name()] = attribute->Value();
        delegator.startElement(element->Name(), attributes);
        report(*element, delegator);
        delegator.endElement(element->Name());
    }
}

}

bool SAXParser::parse(const std::string& filename)
{
    const Data file = FileUtils::getInstance()->getDataFromFile(filename);
    return !file.isNull() && parse(file.text(), filename);
}

bool SAXParser::parse(std::string_view xml, const std::string& name)
{
    tinyxml2::XMLDocument document;
    if (!parseXml(document, xml, name)) return false;
    report(document, *_delegator);
    return true;
}

}
