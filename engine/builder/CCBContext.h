#pragma once

#include "engine/builder/CCBAnimationManager.h"
#include "engine/builder/CCBInput.h"
#include "engine/builder/PropertyValue.h"
#include "engine/scene/node/Node.h"

#include <set>

namespace ccb {

class NodeLoaderLibrary;

/// The state while a file is read together with all files that it embeds. A file may even embed itself.
struct CCBLoad {
    struct Document {
        cc::RefPtr<cc::Node> root;
        cc::RefPtr<CCBAnimationManager> manager;
        std::set<std::string> overridable;
    };

    // ---- the reader's settings
    cc::RefPtr<NodeLoaderLibrary> library;
    CCBMemberVariableAssigner* assigner = nullptr;
    CCBSelectorResolver* resolver = nullptr;
    NodeLoaderListener* listener = nullptr;
    std::string rootPath;
    cc::RefPtr<cc::Ref> owner;

    // ---- progress
    std::vector<Document> documents{};   // the files that are read completely
    int depth = 0, nodes = 0;
    const char* excess = nullptr;   // set when a limit is exceeded, which stops the whole read

    void add(Document document);
    void dropFrom(std::size_t firstDocument);
};

/// The file that is being read, as the interface for node loaders.
class CCBContext {
public:
    CCBContext(CCBLoad& load, std::string fileName, CCBAnimationManager* manager)
        : _load(load), _fileName(std::move(fileName)), _animationManager(manager)
    {}

    CCBInput& getInput() { return _input; }
    const std::string& getFileName() const { return _fileName; }
    const std::string& getCCBRootPath() const { return _load.rootPath; }
    /// An empty sheet means that `name` is an image file.
    cc::SpriteFrame* findSpriteFrame(const std::string& sheet, const std::string& name) const;
    cc::Node* readEmbeddedFile(const std::string& file, const cc::Size& parentSize);

    CCBAnimationManager& getAnimationManager() { return *_animationManager; }
    bool isAnimated(const std::string& property) const { return _animatedProperties.contains(property); }
    // A file lists the properties of its root that an embedding file may override.
    void allowOverride(const std::string& property) { _overridable.insert(property); }
    bool allowsOverride(const cc::Node* embeddedRoot, const std::string& property) const;

    // ---- the targets of named nodes and callbacks: native objects, or scripts, which get lists
    cc::Ref* getTarget(TargetType type) const;
    CCBSelectorResolver* getCCBSelectorResolver() const { return _load.resolver; }
    bool isJSControlled() const { return _isJSControlled; }
    const ScriptLists& getOwnerLists() const { return _ownerLists; }
    void listOutlet(TargetType target, const std::string& name, cc::Node* node);
    void listCallback(TargetType target, const std::string& name, cc::Node* node, int controlEvents);

protected:
    CCBLoad& _load;
    const std::string _fileName;
    const cc::RefPtr<CCBAnimationManager> _animationManager;
    CCBInput _input;
    bool _isJSControlled = false;
    ScriptLists _ownerLists;
    std::set<std::string> _animatedProperties;   // of the node whose properties are read next
    std::set<std::string> _overridable;

private:
    ScriptLists& listsFor(TargetType target);
};

}
