#include "engine/3d/core/XMLDoc.h"

#include <rapidxml/rapidxml.hpp>
#include <rapidxml/rapidxml_print.hpp>

#include <algorithm>
#include <climits>
#include <cstdint>
#include <cstdlib>

#include <strings.h>

namespace H3D {

namespace {

// The parser is recursive and has no depth limit of its own. It allocates memory every few hundred elements, so that is
// when this checks the size of the stack.
constexpr std::intptr_t maxStackUse = 256 << 10;
std::intptr_t stackAtStart;

std::intptr_t stackPosition() { return std::intptr_t(__builtin_frame_address(0)); }

void* allocateUnlessTooDeep(std::size_t size)
{
    if (std::abs(stackPosition() - stackAtStart) > maxStackUse) throw rapidxml::parse_error("too deep", nullptr);
    return operator new(size);
}

}

bool equalsIgnoringCase(std::string_view a, std::string_view b)
{
    return a.size() == b.size() && (a.empty() || strncasecmp(a.data(), b.data(), a.size()) == 0);
}

int toInteger(const char* text) { return std::clamp<long long>(std::strtoll(text, nullptr, 10), INT_MIN, INT_MAX); }

std::string_view XMLNode::name() const { return _node ? _node->name() : ""; }

XMLNode XMLNode::child(const char* name) const { return XMLNode(_node ? _node->first_node(name) : nullptr); }

std::vector<XMLNode> XMLNode::children(const char* name) const
{
    std::vector<XMLNode> elements;
    for (auto* node = child(name)._node; node; node = node->next_sibling(name))
        if (node->type() == rapidxml::node_element) elements.emplace_back(node);
    return elements;
}

std::string XMLNode::toXML() const
{
    std::string xml;
    if (_node) rapidxml::print(std::back_inserter(xml), *_node, rapidxml::print_no_indenting);
    return xml;
}

bool XMLNode::has(std::initializer_list<const char*> names) const
{
    return std::ranges::all_of(names, [&](const char* name) { return text(name, nullptr); });
}

const char* XMLNode::text(const char* name, const char* fallback) const
{
    const auto* attribute = _node ? _node->first_attribute(name) : nullptr;
    return attribute ? attribute->value() : fallback;
}

float XMLNode::number(const char* name, float fallback) const
{
    const char* value = text(name, nullptr);
    return value ? std::strtof(value, nullptr) : fallback;
}

void XMLNode::readNumbers(std::initializer_list<std::pair<const char*, float&>> targets) const
{
    for (const auto& [name, target] : targets) target = number(name, target);
}

XMLDoc::XMLDoc(std::string_view xml) : _text(xml), _document(std::make_unique<rapidxml::xml_document<char>>())
{
    stackAtStart = stackPosition();
    _document->set_allocator(allocateUnlessTooDeep, [](void* memory) { operator delete(memory); });
    try {
        _document->parse<rapidxml::parse_validate_closing_tags>(_text.data());
    } catch (const rapidxml::parse_error&) {
        _isMalformed = true;
    }
}

XMLDoc::~XMLDoc() = default;

XMLNode XMLDoc::root() const
{
    if (_isMalformed) return XMLNode();
    const auto elements = XMLNode(_document.get()).children();
    return elements.empty() ? XMLNode() : elements.front();
}

}
