#include "engine/builder/NodeLoader.h"

#include "engine/base/Log.h"
#include "engine/builder/CCBContext.h"
#include "engine/builder/CCBFile.h"
#include "engine/builder/PropertyReader.h"
#include "engine/builder/RelativePositioning.h"

namespace ccb {

using namespace cc;

namespace {

/// A property is for all platforms (0), for phones (1), or for others.
bool isForThisPlatform(std::uint8_t platform) { return platform <= 1; }

Value asCustomProperty(const PropertyValue& value)
{
    using enum PropertyType;
    switch (typeOf(value)) {
    case FLOAT: return get<FLOAT>(value);
    case INTEGER: return get<INTEGER>(value);
    case CHECK: return get<CHECK>(value);
    case STRING: return get<STRING>(value);
    default: return {};
    }
}

}

NodeLoader::NodeLoader()
{
    on<POSITION>("position", &Node::setPosition);
    on<POINT>("anchorPoint", &Node::setAnchorPoint);
    on<SIZE>("contentSize", &Node::setContentSize);
    on<SCALE_LOCK, Node>("scale", [](Node& node, Vec2 scale) { setRelativeScale(node, scale); });
    on<FLOAT_XY, Node>("skew", [](Node& node, Vec2 skew) {
        node.setSkewX(skew.x);
        node.setSkewY(skew.y);
    });
    on<DEGREES>("rotation", &Node::setRotation);
    on<DEGREES>("rotationX", &Node::setRotationSkewX);
    on<DEGREES>("rotationY", &Node::setRotationSkewY);
    on<INTEGER>("tag", &Node::setTag);
    on<CHECK>("visible", &Node::setVisible);
    on<CHECK>("ignoreAnchorPointForPosition", &Node::ignoreAnchorPointForPosition);
    on<CHECK>("cascadeOpacityEnabled", &Node::setCascadeOpacityEnabled);
    on<CHECK>("cascadeColorEnabled", &Node::setCascadeColorEnabled);
    on<BYTE>("opacity", &Node::setOpacity);
    on<COLOR3>("color", &Node::setColor);
}

ValueMap NodeLoader::parseProperties(Node& node, Node* parent, CCBContext& reader) const
{
    CCBInput& input = reader.getInput();
    const std::size_t regular = input.readCount(), extra = input.readCount();
    const auto* placeholder = dynamic_cast<CCBFile*>(&node);
    const bool isRoot = &node == reader.getAnimationManager().getRootNode();
    ValueMap customProperties;

    for (std::size_t i = 0; i < regular + extra; ++i) {
        const auto type = PropertyType(input.readInt(false));
        const std::string name = input.readCachedString();
        bool isWanted = isForThisPlatform(input.readByte());
        if (!input.isSound()) break;

        // The node that embeds a file may override the extra properties of that file's root.
        const bool isExtra = i >= regular;
        Node* embedded = isExtra && placeholder ? placeholder->getCCBFileNode() : nullptr;
        if (embedded) isWanted &= reader.allowsOverride(embedded, name);
        else if (isExtra && isRoot && !placeholder) reader.allowOverride(name);
        Node& target = embedded ? *embedded : node;

        const auto value = PropertyReader(reader, target, parent, name).read(type);
        if (!value) log("Unexpected property type: '%d'!\n", int(type));
        if (!value || !isWanted || !input.isSound() || apply(target, name, *value)) continue;

        log("%s|%d|: %s unexpected property: '%s'!\n", reader.getFileName().c_str(), input.getOffset(),
            target.getDescription().c_str(), name.c_str());
        if (Value custom = asCustomProperty(*value); !custom.isNull()) customProperties[name] = std::move(custom);
    }
    return customProperties;
}

/// Returns false if the table doesn't have the property.
bool NodeLoader::apply(Node& node, const std::string& name, const PropertyValue& value) const
{
    if (typeOf(value) == BLOCK_CONTROL && !get<BLOCK_CONTROL>(value).handler) return true;
    const auto row = _setters.find({typeOf(value), name});
    if (row == _setters.end()) return false;
    if (row->second) row->second(node, value);
    return true;
}

}
