#pragma once

#include "engine/base/Value.h"

#include <string>
#include <string_view>

namespace cc {

/// Is told what an XML document consists of, from its first line to its last.
class SAXDelegator {
public:
    virtual ~SAXDelegator() = default;
    virtual void startElement(const std::string& name, const ValueMap& attributes) = 0;   // all of them text
    virtual void endElement(const std::string& name) = 0;
    virtual void textHandler(const std::string& text) = 0;
};

/// Reads XML for a delegate. The engine's own readers walk the tree of a document; this is for code that extends it.
/// False, and the delegate hears nothing, when the document cannot be read or is malformed.
class SAXParser {
public:
    void setDelegator(SAXDelegator* delegator) { _delegator = delegator; }
    bool parse(const std::string& filename);
    bool parse(std::string_view xml, const std::string& name);   // the name is for the log

private:
    SAXDelegator* _delegator = nullptr;
};

}
