#include "engine/builder/PropertyReader.h"

#include "engine/builder/CCBContext.h"
#include "engine/builder/RelativePositioning.h"
#include "engine/controls/Control.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/AnimationCache.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace ccb {

using namespace cc;

namespace {

std::string lastPathComponent(const std::string& path) { return path.substr(path.rfind('/') + 1); }

}

PropertyReader::PropertyReader(CCBContext& reader, Node& node, Node* parent, const std::string& name)
    : _reader(reader), _input(reader.getInput()), _node(node), _parent(parent), _name(name)
{}

std::optional<PropertyValue> PropertyReader::read(PropertyType type)
{
    using enum PropertyType;
    switch (type) {
    case POSITION: return makeValue<POSITION>(readPosition());
    case SIZE: return makeValue<SIZE>(readSize());
    case POINT: return makeValue<POINT>(_input.readVec2());
    case POINT_LOCK: return makeValue<POINT_LOCK>(_input.readVec2());
    case SCALE_LOCK: return makeValue<SCALE_LOCK>(readScale());
    case DEGREES: return makeValue<DEGREES>(asBase(_input.readFloat()));
    case INTEGER: return makeValue<INTEGER>(_input.readInt(true));
    case FLOAT: return makeValue<FLOAT>(_input.readFloat());
    case FLOAT_VAR: return makeValue<FLOAT_VAR>({_input.readFloat(), _input.readFloat()});
    case CHECK: return makeValue<CHECK>(asBase(_input.readBool()));
    case SPRITE_FRAME: return makeValue<SPRITE_FRAME>(readSpriteFrame());
    case TEXTURE: return makeValue<TEXTURE>(readTexture());
    case BYTE: return makeValue<BYTE>(asBase(_input.readByte()));
    case COLOR3: return makeValue<COLOR3>(asBase(_input.readColor3B()));
    case COLOR4F_VAR: return makeValue<COLOR4F_VAR>({_input.readColor4F(), _input.readColor4F()});
    case FLIP: return makeValue<FLIP>({_input.readBool(), _input.readBool()});
    case BLEND_FUNC: return makeValue<BLEND_FUNC>(readBlendFunc());
    case FNT_FILE: return makeValue<FNT_FILE>(_reader.getCCBRootPath() + _input.readCachedString());
    case TEXT: return makeValue<TEXT>(_input.readCachedString());
    case FONT_TTF: return makeValue<FONT_TTF>(_input.readCachedString());
    case INTEGER_LABELED: return makeValue<INTEGER_LABELED>(_input.readInt(true));
    case BLOCK: return makeValue<BLOCK>(readBlock());
    case ANIMATION: return makeValue<ANIMATION>(readAnimation());
    case CCB_FILE: return makeValue<CCB_FILE>(_reader.readEmbeddedFile(_input.readCachedString(), getContainerSize()));
    case STRING: return makeValue<STRING>(_input.readCachedString());
    case BLOCK_CONTROL: return makeValue<BLOCK_CONTROL>(readBlockControl());
    case FLOAT_SCALE: return makeValue<FLOAT_SCALE>(readScaledFloat());
    case FLOAT_XY: return makeValue<FLOAT_XY>(_input.readVec2());
    }
    return {};
}

// ---- positions and sizes. readPosition and readScale set the value of the node immediately, even if it is for another
// platform.

Vec2 PropertyReader::readPosition()
{
    const Vec2 point = _input.readVec2();
    const int type = _input.readInt(false);
    setBaseValue(ValueVector{point.x, point.y, type});
    const Vec2 position = getAbsolutePosition(point, PositionType(type), getContainerSize());
    _node.setPosition(position);
    return position;
}

Size PropertyReader::readSize()
{
    const Size size{_input.readFloat(), _input.readFloat()};
    return getAbsoluteSize(size, SizeType(_input.readInt(false)), getContainerSize());
}

Vec2 PropertyReader::readScale()
{
    const Vec2 scale = _input.readVec2();
    const int type = _input.readInt(false);
    setBaseValue(ValueVector{scale.x, scale.y, type});
    setRelativeScale(_node, scale, ScaleType(type));
    return scale * getScaleFactor(ScaleType(type));
}

float PropertyReader::readScaledFloat()
{
    const float number = _input.readFloat();
    return number * getScaleFactor(ScaleType(_input.readInt(false)));
}

// ---- images

BlendFunc PropertyReader::readBlendFunc()
{
    const BlendFunc blend{GLenum(_input.readInt(false)), GLenum(_input.readInt(false))};
    return blend == BlendFunc{GL_ONE, GL_ONE} ? BlendFunc::ADDITIVE : blend;   // the editor's "additive"
}

SpriteFrame* PropertyReader::readSpriteFrame()
{
    const std::string sheet = _input.readCachedString();
    const std::string name = _input.readCachedString();
    SpriteFrame* frame = _reader.findSpriteFrame(sheet, name);
    if (!name.empty() && _reader.isAnimated(_name)) _reader.getAnimationManager().setObject(frame, &_node, _name);
    return frame;
}

Texture2D* PropertyReader::readTexture()
{
    const std::string file = _input.readCachedString();
    if (file.empty()) return nullptr;
    return TextureCache::getInstance()->addImage(_reader.getCCBRootPath() + file);
}

Animation* PropertyReader::readAnimation()
{
    const std::string file = lastPathComponent(_reader.getCCBRootPath() + _input.readCachedString());
    const std::string name = lastPathComponent(_input.readCachedString());
    if (name.empty()) return nullptr;
    AnimationCache::getInstance()->addAnimationsWithFile(file);
    return AnimationCache::getInstance()->getAnimation(name);
}

// ---- callbacks

BlockData PropertyReader::readBlock()
{
    const std::string selector = _input.readCachedString();
    const auto target = TargetType(_input.readInt(false));
    const bool isForScripts =
        _reader.isJSControlled() && (target == TargetType::DOCUMENT_ROOT || target == TargetType::OWNER);
    if (isForScripts)   // a menu item has no control events, but the list needs a value for each callback
        _reader.listCallback(target, selector, &_node, extension::Control::TOUCH_DOWN);
    return {resolve(&CCBSelectorResolver::resolveMenuItemSelector, target, selector)};
}

BlockControlData PropertyReader::readBlockControl()
{
    const std::string selector = _input.readCachedString();
    const auto target = TargetType(_input.readInt(false));
    const int events = _input.readInt(false);
    if (_reader.isJSControlled() && target != TargetType::NONE) _reader.listCallback(target, selector, &_node, events);
    return {resolve(&CCBSelectorResolver::resolveControlSelector, target, selector), _reader.getTarget(target), events};
}

/// Asks the target itself for its handler, and then the reader's resolver.
template<class Handler>
Handler PropertyReader::resolve(Handler (CCBSelectorResolver::*ask)(Ref*, const std::string&), TargetType targetType,
    const std::string& selector) const
{
    Ref* target = _reader.getTarget(targetType);
    if (_reader.isJSControlled() || !target || selector.empty()) return {};
    for (auto* resolver : {dynamic_cast<CCBSelectorResolver*>(target), _reader.getCCBSelectorResolver()})
        if (Handler handler = resolver ? (resolver->*ask)(target, selector) : nullptr) return handler;
    return {};
}

// ----

template<class T> T PropertyReader::asBase(T value)
{
    if constexpr (std::is_same_v<T, Color3B>) setBaseValue(toValue(value));
    else setBaseValue(value);
    return value;
}

void PropertyReader::setBaseValue(const Value& value)
{
    if (_reader.isAnimated(_name)) _reader.getAnimationManager().setBaseValue(value, &_node, _name);
}

const Size& PropertyReader::getContainerSize() const { return _reader.getAnimationManager().getContainerSize(_parent); }

}
