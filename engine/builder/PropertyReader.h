#pragma once

#include "engine/builder/PropertyValue.h"

#include <optional>

namespace ccb {

class CCBInput;
class CCBContext;

/// Reads the value of a property, and converts it to the type that the node needs. It loads the files that the value
/// names, and calculates relative positions and sizes. If a timeline animates the property, the timeline gets the value
/// as its base value.
class PropertyReader {
public:
    PropertyReader(CCBContext& reader, cc::Node& node, cc::Node* parent, const std::string& name);

    std::optional<PropertyValue> read(PropertyType type);   // none for an unknown type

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
    cc::Node* _parent;   // the future parent of the node; null for a root
    const std::string& _name;
};

}
