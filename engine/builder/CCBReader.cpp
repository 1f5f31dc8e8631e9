#include "engine/builder/CCBReader.h"

#include "engine/2d/sprite/SpriteFrameCache.h"
#include "engine/base/Log.h"
#include "engine/builder/CCBFile.h"
#include "engine/builder/NodeLoaderLibrary.h"
#include "engine/director/Director.h"
#include "engine/file/FileUtils.h"
#include "engine/renderer/texture/TextureCache.h"

namespace ccb {

using namespace cc;

namespace {

constexpr int version = 5;
constexpr const char* extension = ".ccbi";

// For a file together with all that it embeds, which may be itself.
constexpr int maxDepth = 128, maxNodes = 100000;

void append(ValueVector& list, const ValueVector& more) { list.insert(list.end(), more.begin(), more.end()); }

/// Null for a channel without keyframes.
RefPtr<CCBSequenceProperty> readChannel(CCBInput& input, auto readValue)
{
    auto* channel = autoreleased<CCBSequenceProperty>();
    input.readList([&] { channel->keyframes.push_back({.time = input.readFloat(), .value = readValue()}); });
    return channel->keyframes.empty() ? nullptr : channel;
}

}

/// What the reader of a file shares with those of the files that it embeds.
struct CCBReader::Load {
    struct Document {
        RefPtr<Node> root;
        RefPtr<CCBAnimationManager> manager;
        std::set<std::string> overridable;
    };

    std::vector<Document> documents;   // that have been read to their end
    int depth = 0, nodes = 0;
    const char* excess = nullptr;   // ends all of it

    void add(Document document)
    {
        if (documents.empty() || documents.back().root != document.root) return documents.push_back(document);
        // A file whose root is an embedded file takes that root over.
        documents.back().manager->setRootNode(nullptr);
        documents.back().manager = document.manager;
    }

    void dropFrom(std::size_t first)
    {
        for (; documents.size() > first; documents.pop_back())
            documents.back().root->cleanup();   // its timeline waits to be played, and would keep it for ever
    }
};

CCBReader::CCBReader(NodeLoaderLibrary* library, CCBMemberVariableAssigner* assigner, CCBSelectorResolver* resolver,
    NodeLoaderListener* listener)
    : _library(library), _assigner(assigner), _resolver(resolver), _listener(listener)
{
    startAfresh();
}

CCBReader::CCBReader(CCBReader* parent) : CCBReader()
{
    if (!parent) return;
    _library = parent->_library;
    _assigner = parent->_assigner;
    _resolver = parent->_resolver;
    _listener = parent->_listener;
    _rootPath = parent->_rootPath;
    _loadedSpriteSheets = parent->_loadedSpriteSheets;
}

CCBReader::~CCBReader() = default;

// ---- reading

Node* CCBReader::readNodeGraphFromFile(const std::string& file, Ref* owner)
{
    return readNodeGraphFromFile(file, owner, Director::getInstance()->getWinSize());
}

Node* CCBReader::readNodeGraphFromFile(const std::string& file, Ref* owner, const Size& parentSize)
{
    if (file.empty()) return nullptr;
    const std::string name = file.ends_with(extension) ? file : file + extension;
    return read(name, FileUtils::getInstance()->getDataFromFile(name), owner, parentSize);
}

Node* CCBReader::readNodeGraphFromData(const Data& data, Ref* owner, const Size& parentSize)
{
    return read("scene data", data, owner, parentSize);
}

// ---- lists for scripts

void CCBReader::addOwnerOutletNode(Node* node)
{
    if (node) _lists.outletNodes.pushBack(node);
}

void CCBReader::addOwnerCallbackNode(Node* node)
{
    if (node) _lists.callbackNodes.pushBack(node);
}

void CCBReader::addDocumentCallbackControlEvents(int events)
{
    if (_animationManager) _animationManager->addDocumentCallbackControlEvents(events);
}

// ---- for loaders

SpriteFrame* CCBReader::findSpriteFrame(const std::string& sheet, const std::string& name)
{
    if (name.empty()) return nullptr;
    if (sheet.empty()) {
        Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(_rootPath + name);
        return texture ? SpriteFrame::createWithTexture(texture, {Vec2::ZERO, texture->getContentSize()}) : nullptr;
    }
    auto* frames = SpriteFrameCache::getInstance();
    if (_loadedSpriteSheets.insert(_rootPath + sheet).second) frames->addSpriteFramesWithFile(_rootPath + sheet);
    return frames->getSpriteFrameByName(name);
}

Node* CCBReader::readEmbeddedFile(const std::string& file, const Size& parentSize)
{
    if (!_load || _load->excess) return nullptr;
    const auto inner = makeRef<CCBReader>(this);
    inner->_fileName = _rootPath + file.substr(0, file.rfind('.')) + extension;   // the editor names its own file
    inner->_owner = _owner;
    inner->_load = _load;
    Node* root = inner->readDocument(FileUtils::getInstance()->getDataFromFile(inner->_fileName), parentSize);

    if (root && _isJSControlled && !_owner) {
        append(_lists.outletNames, inner->_lists.outletNames);
        _lists.outletNodes.pushBack(inner->_lists.outletNodes);
        append(_lists.callbackNames, inner->_lists.callbackNames);
        _lists.callbackNodes.pushBack(inner->_lists.callbackNodes);
        append(_lists.callbackControlEvents, inner->_lists.callbackControlEvents);
    }
    return root;
}

Ref* CCBReader::getTarget(TargetType type) const
{
    return chooseTarget(type, _animationManager->getRootNode(), _owner);
}

bool CCBReader::allowsOverride(const Node* embeddedRoot, const std::string& property) const
{
    const auto& documents = _load->documents;
    const auto found = std::find_if(
        documents.rbegin(), documents.rend(), [=](const auto& document) { return document.root == embeddedRoot; });
    return found != documents.rend() && found->overridable.contains(property);
}

bool CCBReader::readCallbackKeyframesForSeq(CCBSequence* sequence)
{
    if (!sequence) return false;
    sequence->callbackChannel = readChannel(_input, [this] {
        const std::string name = _input.readCachedString();
        const int target = _input.readInt(false);
        if (_isJSControlled) _animationManager->addKeyframeCallback(TargetType(target), name);
        return ValueVector{name, target};
    });
    return _input.isSound();
}

bool CCBReader::readSoundKeyframesForSeq(CCBSequence* sequence)
{
    if (!sequence) return false;
    sequence->soundChannel = readChannel(_input, [this] {
        return ValueVector{_input.readCachedString(), _input.readFloat(), _input.readFloat(), _input.readFloat()};
    });
    return _input.isSound();
}

// ---- a file

Node* CCBReader::read(const std::string& name, const Data& data, Ref* owner, const Size& parentSize)
{
    if (!_library || _load) {
        log("%s: the reader %s", name.c_str(), _load ? "is busy with another file" : "has no node loaders");
        return nullptr;
    }
    _owner = owner;
    if (std::exchange(_hasRead, true) || !_animationManager) startAfresh();
    _fileName = name;

    Load load;
    _load = &load;
    Node* root = readDocument(data, parentSize);
    _load = nullptr;
    if (load.excess) log("%s: %s", name.c_str(), load.excess);
    if (!root) startAfresh();

    for (const Load::Document& document : load.documents) {
        document.root->setUserObject(document.manager);
        if (!_isJSControlled) continue;
        _lists.roots.pushBack(document.root);
        _lists.managers.pushBack(document.manager);
    }
    return root;
}

void CCBReader::startAfresh()
{
    _lists = {};
    _animationManager = makeRef<CCBAnimationManager>();
    _animationManager->setRootContainerSize(Director::getInstance()->getWinSize());
}

Node* CCBReader::readDocument(const Data& data, const Size& parentSize)
{
    const std::size_t documentsBefore = _load->documents.size();
    _animationManager->setRootContainerSize(parentSize);
    _animationManager->setOwner(_owner);
    _overridable.clear();

    Node* root = nullptr;
    _input = CCBInput(data.bytes());
    if (_input.readMagic()) {
        if (readHeader()) {
            _input.readStringCache();
            readSequences();
            root = readNodeGraph(nullptr);
        }
        if (!_input.isSound()) log("%s: %s, at byte %d", _fileName.c_str(), _input.getFault(), _input.getOffset());
    }
    _input = CCBInput();

    if (!root) {
        _load->dropFrom(documentsBefore);
        return nullptr;
    }
    _load->add({root, _animationManager, _overridable});
    _animationManager->runAnimationsForSequenceIdTweenDuration(_animationManager->getAutoPlaySequenceId(), 0);
    return root;
}

bool CCBReader::readHeader()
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

void CCBReader::readSequences()
{
    _input.readList([this] {
        auto* sequence = autoreleased<CCBSequence>();
        sequence->duration = _input.readFloat();
        sequence->name = _input.readCachedString();
        sequence->sequenceId = _input.readInt(false);
        sequence->chainedSequenceId = _input.readInt(true);
        readCallbackKeyframesForSeq(sequence);
        readSoundKeyframesForSeq(sequence);
        _animationManager->getSequences().pushBack(sequence);
    });
    _animationManager->setAutoPlaySequenceId(_input.readInt(true));
}

// ---- a node

/// Null when the file can't be read on. A record doesn't tell its length, so there is no skipping one.
Node* CCBReader::readNodeGraph(Node* parent)
{
    if (++_load->nodes > maxNodes) _load->excess = "has too many nodes";
    if (++_load->depth > maxDepth) _load->excess = "is nested too deeply, or embeds itself";
    Node* node = _load->excess ? nullptr : readNode(parent);
    --_load->depth;
    return _input.isSound() && !_load->excess ? node : nullptr;
}

Node* CCBReader::readNode(Node* parent)
{
    const std::string className = _input.readCachedString();
    const std::string controllerName = _isJSControlled ? _input.readCachedString() : "";
    const auto memberTarget = TargetType(_input.readInt(false));
    const std::string memberName = memberTarget != TargetType::NONE ? _input.readCachedString() : "";
    if (!_input.isSound()) return nullptr;

    const RefPtr loader(_library->getNodeLoader(className));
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
    if (!listener) listener = _listener;
    if (listener && !placeholder) listener->afterNodeLoaded(node, loader);   // an embedded file has told of its root
    return node;
}

void CCBReader::readAnimatedProperties(Node& node)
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

CCBKeyframe CCBReader::readKeyframe(PropertyType type)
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
    default: break;   // other keyframes have no value
    }
    return keyframe;
}

Node* CCBReader::replacePlaceholder(CCBFile& placeholder)
{
    Node* root = placeholder.getCCBFileNode();
    if (!root) root = Node::create();   // the file is missing, and the rest of the scene can do without it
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

void CCBReader::assignMember(TargetType targetType, const std::string& name, Node& node)
{
    if (targetType == TargetType::NONE) return;
    if (_isJSControlled && targetType == TargetType::DOCUMENT_ROOT) {
        _animationManager->addDocumentOutletName(name);
        _animationManager->addDocumentOutletNode(&node);
    } else if (_isJSControlled) {
        addOwnerOutletName(name);
        addOwnerOutletNode(&node);
    } else if (Ref* target = getTarget(targetType)) {
        for (auto* assigner : {dynamic_cast<CCBMemberVariableAssigner*>(target), _assigner})
            if (assigner && assigner->assignMemberVariable(target, name, &node)) break;
    }
}

void CCBReader::assignCustomProperties(Node& node, const ValueMap& properties)
{
    auto* own = dynamic_cast<CCBMemberVariableAssigner*>(&node);
    if (_isJSControlled || !own) return;
    for (const auto& [name, value] : properties)
        if (!own->assignCustomProperty(&node, name, value) && _assigner)
            _assigner->assignCustomProperty(&node, name, value);
}

}
