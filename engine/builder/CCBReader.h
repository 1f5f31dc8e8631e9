#pragma once

#include "engine/2d/node/Node.h"
#include "engine/base/Data.h"
#include "engine/builder/CCBAnimationManager.h"
#include "engine/builder/CCBInput.h"
#include "engine/builder/PropertyValue.h"
#include "engine/builder/RelativePositioning.h"

#include <set>

namespace ccb {

class CCBFile;
class NodeLoaderLibrary;

/// Turns a compiled scene file of the builder editor (".ccbi") into a tree of nodes, with the files that it embeds. The
/// root of each file gets the player of that file's timelines as its user object. See docs/builder.md.
class CCBReader : public cc::Ref {
public:
    using PropertyType = ccb::PropertyType;
    using PositionType = ccb::PositionType;
    using ScaleType = ccb::ScaleType;

    /// The three helpers are asked where the owner or the node itself has no answer. They are not kept alive.
    explicit CCBReader(NodeLoaderLibrary* library = nullptr, CCBMemberVariableAssigner* assigner = nullptr,
        CCBSelectorResolver* resolver = nullptr, NodeLoaderListener* listener = nullptr);
    explicit CCBReader(CCBReader* parent);   // one that reads as the parent does
    ~CCBReader() override;

    static float getResolutionScale() { return resolutionScale; }
    static void setResolutionScale(float scale) { resolutionScale = scale; }
    const std::string& getCCBRootPath() const { return _rootPath; }
    void setCCBRootPath(const std::string& path) { _rootPath = path; }   // goes before the file names in a scene

    // ---- reading answers the root, or null. The reader then forgets what it had from another file.
    cc::Node* readNodeGraphFromFile(const std::string& file, cc::Ref* owner = nullptr);   // as large as the window
    cc::Node* readNodeGraphFromFile(const std::string& file, cc::Ref* owner, const cc::Size& parentSize);
    cc::Node* readNodeGraphFromData(const cc::Data& data, cc::Ref* owner, const cc::Size& parentSize);

    cc::Ref* getOwner() const { return _owner; }
    CCBAnimationManager* getAnimationManager() const { return _animationManager; }
    void setAnimationManager(CCBAnimationManager* manager) { _animationManager = manager; }

    // ---- what a scene that scripts control has for its owner, in lists that belong together. What it has for its own
    // script is with its animation manager.
    bool isJSControlled() const { return _isJSControlled; }
    void addOwnerOutletName(const std::string& name) { _lists.outletNames.emplace_back(name); }
    void addOwnerOutletNode(cc::Node* node);
    const cc::ValueVector& getOwnerOutletNames() const { return _lists.outletNames; }
    const cc::Vector<cc::Node*>& getOwnerOutletNodes() const { return _lists.outletNodes; }
    void addOwnerCallbackName(const std::string& name) { _lists.callbackNames.emplace_back(name); }
    void addOwnerCallbackNode(cc::Node* node);
    void addOwnerCallbackControlEvents(int events) { _lists.callbackControlEvents.emplace_back(events); }
    const cc::ValueVector& getOwnerCallbackNames() const { return _lists.callbackNames; }
    const cc::Vector<cc::Node*>& getOwnerCallbackNodes() const { return _lists.callbackNodes; }
    const cc::ValueVector& getOwnerCallbackControlEvents() const { return _lists.callbackControlEvents; }
    void addDocumentCallbackControlEvents(int events);
    // The root of each file, those of embedded ones first.
    const cc::Vector<cc::Node*>& getNodesWithAnimationManagers() const { return _lists.roots; }
    const cc::Vector<CCBAnimationManager*>& getAnimationManagersForNodes() const { return _lists.managers; }

    // ---- for loaders, while a file is read
    CCBInput& getInput() { return _input; }
    const std::string& getFileName() const { return _fileName; }
    cc::SpriteFrame* findSpriteFrame(const std::string& sheet, const std::string& name);   // without a sheet, a file
    cc::Node* readEmbeddedFile(const std::string& file, const cc::Size& parentSize);
    bool isAnimated(const std::string& property) const { return _animatedProperties.contains(property); }
    cc::Ref* getTarget(TargetType type) const;
    CCBSelectorResolver* getCCBSelectorResolver() const { return _resolver; }
    // A file names the properties of its root that a file which embeds it may set.
    void allowOverride(const std::string& property) { _overridable.insert(property); }
    bool allowsOverride(const cc::Node* embeddedRoot, const std::string& property) const;
    bool readCallbackKeyframesForSeq(CCBSequence* sequence);
    bool readSoundKeyframesForSeq(CCBSequence* sequence);

private:
    struct Lists {
        cc::ValueVector outletNames, callbackNames, callbackControlEvents;
        cc::Vector<cc::Node*> outletNodes, callbackNodes, roots;
        cc::Vector<CCBAnimationManager*> managers;
    };
    struct Load;

    cc::Node* read(const std::string& name, const cc::Data& data, cc::Ref* owner, const cc::Size& parentSize);
    void startAfresh();
    cc::Node* readDocument(const cc::Data& data, const cc::Size& parentSize);
    bool readHeader();
    void readSequences();
    cc::Node* readNodeGraph(cc::Node* parent);
    cc::Node* readNode(cc::Node* parent);
    void readAnimatedProperties(cc::Node& node);
    CCBKeyframe readKeyframe(PropertyType type);
    cc::Node* replacePlaceholder(CCBFile& placeholder);
    void assignMember(TargetType targetType, const std::string& name, cc::Node& node);
    void assignCustomProperties(cc::Node& node, const cc::ValueMap& properties);

    cc::RefPtr<NodeLoaderLibrary> _library;
    CCBMemberVariableAssigner* _assigner = nullptr;
    CCBSelectorResolver* _resolver = nullptr;
    NodeLoaderListener* _listener = nullptr;
    std::string _rootPath;
    std::set<std::string> _loadedSpriteSheets;

    // Of the last file.
    cc::RefPtr<cc::Ref> _owner;
    cc::RefPtr<CCBAnimationManager> _animationManager;
    Lists _lists;
    bool _isJSControlled = false;
    bool _hasRead = false;

    // While a file is read.
    Load* _load = nullptr;
    std::string _fileName;
    CCBInput _input;
    std::set<std::string> _animatedProperties;   // of the node whose properties come next
    std::set<std::string> _overridable;
};

}
