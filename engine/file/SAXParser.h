#pragma once

#include "engine/base/Value.h"

#include <string>
#include <string_view>

namespace cc {

/// Gets the elements and texts of an XML document, in their order.
class SAXDelegator {
public:
    virtual ~SAXDelegator() = default;
    virtual void startElement(const std::string& name, const ValueMap& attributes) = 0;   // all values are strings
    virtual void endElement(const std::string& name) = 0;
    virtual void textHandler(const std::string& text) = 0;
};

/// Reads XML and calls a delegate for each part. Only a game's own code needs it: the engine uses the document tree
/// instead. `parse` returns false, and doesn't call the delegate, when the document is missing or malformed.
class SAXParser {
public:
    void setDelegator(SAXDelegator* delegator) { _delegator = delegator; }
    bool parse(const std::string& filename);
    bool parse(std::string_view xml, const std::string& name);   // the name is for the log

private:
    SAXDelegator* _delegator = nullptr;
};

}
