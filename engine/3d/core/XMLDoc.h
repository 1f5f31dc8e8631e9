#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace rapidxml {
template<class> class xml_node;
template<class> class xml_document;
}

namespace H3D {

bool equalsIgnoringCase(std::string_view a, std::string_view b);
int toInteger(const char* text);   // 0 if the text is no number

/// An element of an XMLDoc. A null element has no name, no attributes and no children.
class XMLNode {
public:
    explicit XMLNode(rapidxml::xml_node<char>* node = nullptr) : _node(node) {}
    explicit operator bool() const { return _node; }

    std::string_view name() const;
    XMLNode child(const char* name) const;
    std::vector<XMLNode> children(const char* name = nullptr) const;   // without a name, returns all children
    std::string toXML() const;

    // Attributes.
    bool has(std::initializer_list<const char*> names) const;
    const char* text(const char* name, const char* fallback = "") const;
    float number(const char* name, float fallback = 0) const;
    /// A missing attribute leaves its target unchanged.
    void readNumbers(std::initializer_list<std::pair<const char*, float&>> targets) const;
    int integer(const char* name) const { return toInteger(text(name)); }
    bool says(const char* name, std::string_view word) const { return equalsIgnoringCase(text(name), word); }
    bool isTrue(const char* name) const { return says(name, "true") || says(name, "1"); }
    bool isFalse(const char* name) const { return says(name, "false") || says(name, "0"); }

private:
    rapidxml::xml_node<char>* _node;
};

/// Reads the 3D engine's XML files. It uses rapidxml, because tinyxml2 refuses files with repeated attributes or more
/// than 98 nested elements, and the models in such files would vanish.
class XMLDoc {
public:
    explicit XMLDoc(std::string_view xml);
    XMLDoc(const XMLDoc&) = delete;
    ~XMLDoc();

    bool isMalformed() const { return _isMalformed; }
    XMLNode root() const;   // a null element if the document is malformed or empty

private:
    std::string _text;   // the elements point into it
    std::unique_ptr<rapidxml::xml_document<char>> _document;
    bool _isMalformed = false;
};

}
