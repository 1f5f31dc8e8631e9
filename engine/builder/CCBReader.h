// How a scene file is read: CCBReader creates a CCBParser for each file. The parser reads the records, and CCBInput
// checks their bytes. A NodeLoader is a table from properties to setters: a new class of nodes needs a loader, and a
// line in NodeLoaderLibrary. CCBContext finds the resources and targets that a file names, and PropertyReader converts
// the values. CCBAnimationManager turns keyframes into actions; the table in AnimatedProperty.cpp lists the properties
// that can be animated. tests/builder/SceneWriter.cpp writes the format, and is its shortest description.
#pragma once

#include "engine/base/Data.h"
#include "engine/builder/CCBContext.h"
#include "engine/builder/RelativePositioning.h"

namespace ccb {

/// Creates a tree of nodes from a compiled scene file of the builder editor (".ccbi") and the files that it embeds. The
/// user object of each file's root is the CCBAnimationManager for that file's timelines. See docs/builder.md.
class CCBReader : public cc::Ref {
public:
    // The assigner, resolver and listener are asked if neither the owner nor the node itself handles a name. They are
    // not retained.
    explicit CCBReader(NodeLoaderLibrary* library = nullptr, CCBMemberVariableAssigner* assigner = nullptr,
        CCBSelectorResolver* resolver = nullptr, NodeLoaderListener* listener = nullptr);
    explicit CCBReader(CCBReader* parent);   // with the settings of the parent
    ~CCBReader() override;

    static float getResolutionScale() { return resolutionScale; }
    static void setResolutionScale(float scale) { resolutionScale = scale; }
    const std::string& getCCBRootPath() const { return _rootPath; }
    void setCCBRootPath(const std::string& path) { _rootPath = path; }   // a prefix for the file names in a scene

    // ---- reading returns the root, or null. The reader then discards its data from earlier files.
    cc::Node* readNodeGraphFromFile(const std::string& file, cc::Ref* owner = nullptr);   // uses the size of the window
    cc::Node* readNodeGraphFromFile(const std::string& file, cc::Ref* owner, const cc::Size& parentSize);
    cc::Node* readNodeGraphFromData(const cc::Data& data, cc::Ref* owner, const cc::Size& parentSize);

    cc::Ref* getOwner() const { return _owner; }
    CCBAnimationManager* getAnimationManager() const { return _animationManager; }
    void setAnimationManager(CCBAnimationManager* manager) { _animationManager = manager; }

    // ---- named nodes and callbacks for the owner, if a script controls the scene
    void addOwnerOutletName(const std::string& name) { _ownerLists.outletNames.emplace_back(name); }
    void addOwnerOutletNode(cc::Node* node) { _ownerLists.outletNodes.add(node, nullptr); }
    const cc::ValueVector& getOwnerOutletNames() const { return _ownerLists.outletNames; }
    cc::Vector<cc::Node*> getOwnerOutletNodes() const { return _ownerLists.outletNodes.getLiving(); }
    void addOwnerCallbackControlEvents(int events) { _ownerLists.callbackControlEvents.emplace_back(events); }
    const cc::ValueVector& getOwnerCallbackNames() const { return _ownerLists.callbackNames; }
    cc::Vector<cc::Node*> getOwnerCallbackNodes() const { return _ownerLists.callbackNodes.getLiving(); }
    const cc::ValueVector& getOwnerCallbackControlEvents() const { return _ownerLists.callbackControlEvents; }
    void addDocumentCallbackControlEvents(int events);
    // The root of each file and its animation manager. Embedded files come first.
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

    // The data of the last file. The first file uses the manager that exists already, because a script may have
    // prepared it.
    bool _hasRead = false;
    cc::RefPtr<cc::Ref> _owner;
    cc::RefPtr<CCBAnimationManager> _animationManager;
    ScriptLists _ownerLists;
    cc::Vector<cc::Node*> _roots;
    cc::Vector<CCBAnimationManager*> _managers;
};

}
