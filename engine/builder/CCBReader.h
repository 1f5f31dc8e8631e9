// How a scene file is read: for each file, CCBReader has a CCBParser follow the records, in bytes that CCBInput checks.
// A NodeLoader is a table from properties to setters: a new class of nodes needs one, and a line in NodeLoaderLibrary.
// Loaders ask the CCBContext for what the file names, and PropertyReader makes values of it. CCBAnimationManager turns
// keyframes into actions; what can be animated is the table in AnimatedProperty.cpp. tests/builder/SceneWriter.cpp
// writes the format, and is its shortest description.
#pragma once

#include "engine/base/Data.h"
#include "engine/builder/CCBContext.h"
#include "engine/builder/RelativePositioning.h"

namespace ccb {

/// Turns a compiled scene file of the builder editor (".ccbi") into a tree of nodes, with the files that it embeds. The
/// root of each file gets the player of that file's timelines as its user object. See docs/builder.md.
class CCBReader : public cc::Ref {
public:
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

    // ---- what a scene that scripts control has for its owner
    void addOwnerOutletName(const std::string& name) { _ownerLists.outletNames.emplace_back(name); }
    void addOwnerOutletNode(cc::Node* node) { _ownerLists.outletNodes.add(node, nullptr); }
    const cc::ValueVector& getOwnerOutletNames() const { return _ownerLists.outletNames; }
    cc::Vector<cc::Node*> getOwnerOutletNodes() const { return _ownerLists.outletNodes.getLiving(); }
    void addOwnerCallbackControlEvents(int events) { _ownerLists.callbackControlEvents.emplace_back(events); }
    const cc::ValueVector& getOwnerCallbackNames() const { return _ownerLists.callbackNames; }
    cc::Vector<cc::Node*> getOwnerCallbackNodes() const { return _ownerLists.callbackNodes.getLiving(); }
    const cc::ValueVector& getOwnerCallbackControlEvents() const { return _ownerLists.callbackControlEvents; }
    void addDocumentCallbackControlEvents(int events);
    // The root of each file, those of embedded ones first.
    const cc::Vector<cc::Node*>& getNodesWithAnimationManagers() const { return _roots; }
    const cc::Vector<CCBAnimationManager*>& getAnimationManagersForNodes() const { return _managers; }

private:
    cc::Node* read(const std::string& name, const cc::Data& data, cc::Ref* owner, const cc::Size& parentSize);
    void forget();

    cc::RefPtr<NodeLoaderLibrary> _library;
    CCBMemberVariableAssigner* _assigner = nullptr;
    CCBSelectorResolver* _resolver = nullptr;
    NodeLoaderListener* _listener = nullptr;
    std::string _rootPath;

    // Of the last file. The first one gets the manager that is there before: a script may have prepared it.
    bool _hasRead = false;
    cc::RefPtr<cc::Ref> _owner;
    cc::RefPtr<CCBAnimationManager> _animationManager;
    ScriptLists _ownerLists;
    cc::Vector<cc::Node*> _roots;
    cc::Vector<CCBAnimationManager*> _managers;
};

}
