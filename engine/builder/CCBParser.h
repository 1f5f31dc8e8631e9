#pragma once

#include "engine/base/Data.h"
#include "engine/builder/CCBContext.h"

namespace ccb {

class CCBFile;

/// Reads the records of one file, and creates its nodes with the loaders. Each embedded file has a parser of its own.
class CCBParser : public CCBContext {
public:
    using CCBContext::CCBContext;

    /// Returns the root, or null. The timeline that plays automatically is already running.
    cc::Node* read(const cc::Data& data, const cc::Size& parentSize);

private:
    cc::Node* readDocument();
    bool readHeader();
    void readSequences();
    cc::Value readCallback();
    cc::Value readSound();
    cc::Node* readNodeGraph(cc::Node* parent);
    cc::Node* readNode(cc::Node* parent);
    void readAnimatedProperties(cc::Node& node);
    CCBKeyframe readKeyframe(PropertyType type);
    cc::Node* replacePlaceholder(CCBFile& placeholder);
    void assignMember(TargetType targetType, const std::string& name, cc::Node& node);
    void assignCustomProperties(cc::Node& node, const cc::ValueMap& properties);
};

}
