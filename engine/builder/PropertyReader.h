#pragma once

#include "engine/builder/PropertyValue.h"

#include <optional>

namespace ccb {

class CCBInput;
class CCBContext;

/// Reads the value of one property of a node, and makes of it what the node can take: it loads what the file names, and
/// works out what is relative. Where a timeline animates the property, it tells the timeline of this base value.
class PropertyReader {
public:
    PropertyReader(CCBContext& reader, cc::Node& node, cc::Node* parent, const std::string& name);

    std::optional<PropertyValue> read(PropertyType type);   // nothing for a type that doesn't exist

private:
    cc::Vec2 readPosition();
    cc::Size readSize();
    cc::Vec2 readScale();
    float readScaledFloat();
    cc::BlendFunc readBlendFunc();
    cc::SpriteFrame* readSpriteFrame();
    cc::Texture2D* readTexture();
    cc::Animation* readAnimation();
    BlockData readBlock();
    BlockControlData readBlockControl();

    template<class Handler>
    Handler resolve(Handler (CCBSelectorResolver::*ask)(cc::Ref*, const std::string&), TargetType target,
        const std::string& selector) const;
    template<class T> T asBase(T value);
    void setBaseValue(const cc::Value& value);
    const cc::Size& getContainerSize() const;

    CCBContext& _reader;
    CCBInput& _input;
    cc::Node& _node;
    cc::Node* _parent;   // that the node will get; null for a root
    const std::string& _name;
};

}
