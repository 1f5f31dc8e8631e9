#include "engine/file/PropertyList.h"

#include "engine/file/Xml.h"

using tinyxml2::XMLElement;
using tinyxml2::XMLPrinter;

namespace cc {

namespace {

std::string textOf(const XMLElement& element)
{
    std::string text;
    for (auto* node = element.FirstChild(); node; node = node->NextSibling())
        if (node->ToText()) text += node->Value();
    return text;
}

Value read(const XMLElement& element);

ValueMap readDictionary(const XMLElement& element)
{
    ValueMap dictionary;
    std::string key;
    for (auto* child = element.FirstChildElement(); child; child = child->NextSiblingElement()) {
        if (std::string_view(child->Name()) == "key") key = textOf(*child);
        else if (Value value = read(*child); !value.isNull()) dictionary[key] = std::move(value);
    }
    return dictionary;
}

ValueVector readArray(const XMLElement& element)
{
    ValueVector array;
    for (auto* child = element.FirstChildElement(); child; child = child->NextSiblingElement())
        if (Value value = read(*child); !value.isNull()) array.push_back(std::move(value));
    return array;
}

/// Returns none for elements without a matching type, such as dates.
Value read(const XMLElement& element)
{
    const std::string_view kind = element.Name();
    if (kind == "dict") return readDictionary(element);
    if (kind == "array") return readArray(element);
    if (kind == "string") return textOf(element);
    if (kind == "integer") return Value(textOf(element)).asInt();
    if (kind == "real") return Value(textOf(element)).asDouble();
    if (kind == "true" || kind == "false") return kind == "true";
    return {};
}

void writeText(XMLPrinter& printer, const char* element, const std::string& text)
{
    // Write white space as a CDATA section, because readers drop it between two tags.
    const bool isBlank = !text.empty() && text.find_first_not_of(" \t\r\n") == text.npos;
    printer.OpenElement(element);
    printer.PushText(text.c_str(), isBlank);
    printer.CloseElement();
}

void writeDictionary(XMLPrinter& printer, const ValueMap& dictionary);

void write(XMLPrinter& printer, const Value& value)
{
    switch (value.getType()) {
    case Value::Type::INTEGER: return writeText(printer, "integer", value.asString());
    case Value::Type::FLOAT:
    case Value::Type::DOUBLE: return writeText(printer, "real", value.asString());
    case Value::Type::STRING: return writeText(printer, "string", value.asString());
    case Value::Type::MAP: return writeDictionary(printer, value.asValueMap());
    case Value::Type::BOOLEAN: printer.OpenElement(value.asBool() ? "true" : "false"); break;
    case Value::Type::VECTOR:
        printer.OpenElement("array");
        for (auto& element : value.asValueVector()) write(printer, element);
        break;
    default: return;   // property lists don't have the other types
    }
    printer.CloseElement();
}

void writeDictionary(XMLPrinter& printer, const ValueMap& dictionary)
{
    printer.OpenElement("dict");
    for (auto& [key, value] : dictionary) {
        writeText(printer, "key", key);
        write(printer, value);
    }
    printer.CloseElement();
}

}

Value readPropertyList(std::string_view xml, const std::string& name)
{
    tinyxml2::XMLDocument document;
    if (!parseXml(document, xml, name)) return {};
    Value root;
    for (auto* element = document.RootElement(); element && root.isNull(); element = element->FirstChildElement())
        root = read(*element);
    return root;
}

std::string writePropertyList(const ValueMap& dictionary)
{
    XMLPrinter printer;
    printer.PushDeclaration(R"(xml version="1.0" encoding="UTF-8")");
    printer.PushUnknown(
        R"(DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd")");
    printer.OpenElement("plist");
    printer.PushAttribute("version", "1.0");
    writeDictionary(printer, dictionary);
    printer.CloseElement();
    return printer.CStr();
}

}
