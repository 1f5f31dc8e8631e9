#include "engine/builder/CCBParser.h"

#include "engine/base/Complaint.h"
#include "engine/builder/CCBFile.h"
#include "engine/builder/NodeLoaderLibrary.h"
#include "engine/builder/RelativePositioning.h"
#include "engine/scene/sprite/SpriteFrame.h"

namespace ccb {

using namespace cc;

namespace {

constexpr int version = 5;

// Limits for a file together with all files that it embeds.
constexpr int maxDepth = 128, maxNodes = 100000;

/// Null for a channel without keyframes.
RefPtr<CCBSequenceProperty> readChannel(CCBInput& input, auto readValue)
{
    auto* channel = autoreleased<CCBSequenceProperty>();
    input.readList([&] { channel->keyframes.push_back({.time = input.readFloat(), .value = readValue()}); });
    return channel->keyframes.empty() ? nullptr : channel;
}

}

Node* CCBParser::read(const Data& data, const Size& parentSize)
{
    const std::size_t documentsBefore = _load.documents.size();
    _animationManager->setRootContainerSize(parentSize);
    _animationManager->setOwner(_load.owner);
    _input = CCBInput(data.bytes());
    const bool isScene = _input.readMagic();
    if (!isScene) complain(_fileName + (data.isNull() ? ": no such builder scene" : " is not a builder scene"));
    Node* root = isScene ? readDocument() : nullptr;
    if (!root) {
        _load.dropFrom(documentsBefore);
        return nullptr;
    }
    _load.add({root, _animationManager, _overridable});
    _animationManager->runAnimationsForSequenceIdTweenDuration(_animationManager->getAutoPlaySequenceId(), 0);
    return root;
}

Node* CCBParser::readDocument()
{
    Node* root = nullptr;
    if (readHeader()) {
        _input.readStringCache();
        readSequences();
        root = readNodeGraph(nullptr);
    }
    if (!_input.isSound()) log("%s: %s, at byte %d", _fileName.c_str(), _input.getFault(), _input.getOffset());
    return root;
}

bool CCBParser::readHeader()
{
    const int fileVersion = _input.readInt(false);
    if (fileVersion != version) {
        if (_input.isSound())
            log("WARNING! Incompatible ccbi file version (file: %d reader: %d)", fileVersion, version);
        return false;
    }
    _isJSControlled = _input.readBool();
    _animationManager->setJSControlled(_isJSControlled);
    return true;
}

void CCBParser::readSequences()
{
    _input.readList([this] {
        auto* sequence = autoreleased<CCBSequence>();
        sequence->duration = _input.readFloat();
        sequence->name = _input.readCachedString();
        sequence->sequenceId = _input.readInt(false);
        sequence->chainedSequenceId = _input.readInt(true);
        sequence->callbackChannel = readChannel(_input, [this] { return readCallback(); });
        sequence->soundChannel = readChannel(_input, [this] { return readSound(); });
        _animationManager->getSequences().pushBack(sequence);
    });
    _animationManager->setAutoPlaySequenceId(_input.readInt(true));
}

Value CCBParser::readCallback()
{
    const std::string name = _input.readCachedString();
    const int target = _input.readInt(false);
    if (_isJSControlled) _animationManager->addKeyframeCallback(TargetType(target), name);
    return ValueVector{name, target};
}

Value CCBParser::readSound()
{
    return ValueVector{_input.readCachedString(), _input.readFloat(), _input.readFloat(), _input.readFloat()};
}

/// Returns null if the rest of the file can't be read: a damaged record can't be skipped, because its length is
/// unknown.
Node* CCBParser::readNodeGraph(Node* parent)
{
    if (++_load.nodes > maxNodes) _load.excess = "has too many nodes";
    if (++_load.depth > maxDepth) _load.excess = "is nested too deeply, or embeds itself";
    Node* node = _load.excess ? nullptr : readNode(parent);
    --_load.depth;
    return _input.isSound() && !_load.excess ? node : nullptr;
}

Node* CCBParser::readNode(Node* parent)
{
    const std::string className = _input.readCachedString();
    const std::string controllerName = _isJSControlled ? _input.readCachedString() : "";
    const auto memberTarget = TargetType(_input.readInt(false));
    const std::string memberName = memberTarget != TargetType::NONE ? _input.readCachedString() : "";
    if (!_input.isSound()) return nullptr;

    const RefPtr loader(_load.library->getNodeLoader(className));
    Node* node = loader ? loader->loadNode(parent, *this) : nullptr;
    if (!node) {
        log("no corresponding node loader for %s", className.c_str());
        return nullptr;
    }
    if (!_animationManager->getRootNode()) {
        _animationManager->setRootNode(node);
        if (_isJSControlled) _animationManager->setDocumentControllerName(controllerName);
    }

    readAnimatedProperties(*node);
    const ValueMap customProperties = loader->parseProperties(*node, parent, *this);
    auto* placeholder = dynamic_cast<CCBFile*>(node);
    if (placeholder) node = replacePlaceholder(*placeholder);
    if (!_input.isSound()) return nullptr;
    assignMember(memberTarget, memberName, *node);
    assignCustomProperties(*node, customProperties);

    for (std::size_t left = _input.readCount(); left > 0; --left) {
        Node* child = readNodeGraph(node);
        if (!child) return nullptr;
        node->addChild(child);
    }

    auto* listener = dynamic_cast<NodeLoaderListener*>(node);
    if (!listener) listener = _load.listener;
    // The parser of an embedded file has already called it.
    if (listener && !placeholder) listener->afterNodeLoaded(node, loader);
    return node;
}

void CCBParser::readAnimatedProperties(Node& node)
{
    _animatedProperties.clear();
    CCBAnimationManager::NodeSequences sequences;
    _input.readList([&] {
        auto& properties = sequences[_input.readInt(false)];
        _input.readList([&] {
            const std::string name = _input.readCachedString();
            const auto type = PropertyType(_input.readInt(false));
            auto* property = autoreleased<CCBSequenceProperty>();
            _input.readList([&] { property->keyframes.push_back(readKeyframe(type)); });
            properties[name] = property;
            _animatedProperties.insert(name);
        });
    });
    if (!sequences.empty()) _animationManager->addNode(&node, std::move(sequences));
}

CCBKeyframe CCBParser::readKeyframe(PropertyType type)
{
    using Easing = CCBKeyframe::EasingType;
    CCBKeyframe keyframe{.time = _input.readFloat(), .easingType = Easing(_input.readInt(false))};
    if (keyframe.easingType >= Easing::CUBIC_IN && keyframe.easingType <= Easing::ELASTIC_IN_OUT)
        keyframe.easingOpt = _input.readFloat();

    switch (type) {
    case PropertyType::POSITION:
    case PropertyType::SCALE_LOCK:
    case PropertyType::FLOAT_XY: keyframe.value = ValueVector{_input.readFloat(), _input.readFloat()}; break;
    case PropertyType::DEGREES: keyframe.value = _input.readFloat(); break;
    case PropertyType::CHECK: keyframe.value = _input.readBool(); break;
    case PropertyType::BYTE: keyframe.value = _input.readByte(); break;
    case PropertyType::COLOR3: keyframe.value = toValue(_input.readColor3B()); break;
    case PropertyType::SPRITE_FRAME: {
        const std::string sheet = _input.readCachedString();
        keyframe.object = findSpriteFrame(sheet, _input.readCachedString());
        break;
    }
    default: break;   // keyframes of other types have no value
    }
    return keyframe;
}

Node* CCBParser::replacePlaceholder(CCBFile& placeholder)
{
    Node* root = placeholder.getCCBFileNode();
    if (!root) root = Node::create();   // the embedded file is missing; the rest of the scene can still be shown
    root->setPosition(placeholder.getPosition());
    root->setRotation(placeholder.getRotation());
    setRelativeScale(*root, {placeholder.getScaleX(), placeholder.getScaleY()});
    root->setTag(placeholder.getTag());
    root->setVisible(true);

    _animationManager->moveAnimationsFromNode(&placeholder, root);
    if (_animationManager->getRootNode() == &placeholder) _animationManager->setRootNode(root);
    placeholder.setCCBFileNode(nullptr);
    return root;
}

void CCBParser::assignMember(TargetType targetType, const std::string& name, Node& node)
{
    if (targetType == TargetType::NONE) return;
    if (_isJSControlled) return listOutlet(targetType, name, &node);
    Ref* target = getTarget(targetType);
    if (!target) return;
    for (auto* assigner : {dynamic_cast<CCBMemberVariableAssigner*>(target), _load.assigner})
        if (assigner && assigner->assignMemberVariable(target, name, &node)) break;
}

void CCBParser::assignCustomProperties(Node& node, const ValueMap& properties)
{
    auto* own = dynamic_cast<CCBMemberVariableAssigner*>(&node);
    if (_isJSControlled || !own) return;
    for (const auto& [name, value] : properties)
        if (!own->assignCustomProperty(&node, name, value) && _load.assigner)
            _load.assigner->assignCustomProperty(&node, name, value);
}

}
