#pragma once

#include "engine/2d/node/Node.h"
#include "engine/builder/CCBAnimationManager.h"
#include "engine/builder/CCBInput.h"
#include "engine/builder/PropertyValue.h"

#include <set>

namespace ccb {

class NodeLoaderLibrary;

/// One reading of a file together with all that it embeds, which may be itself.
struct CCBLoad {
    struct Document {
        cc::RefPtr<cc::Node> root;
        cc::RefPtr<CCBAnimationManager> manager;
        std::set<std::string> overridable;
    };

    // ---- for whom it is read
    cc::RefPtr<NodeLoaderLibrary> library;
    CCBMemberVariableAssigner* assigner = nullptr;
    CCBSelectorResolver* resolver = nullptr;
    NodeLoaderListener* listener = nullptr;
    std::string rootPath;
    cc::RefPtr<cc::Ref> owner;

    // ---- how far it is
    std::vector<Document> documents{};   // that have been read to their end
    int depth = 0, nodes = 0;
    const char* excess = nullptr;   // ends all of it

    void add(Document document);
    void dropFrom(std::size_t firstDocument);
};

/// The file that is being read, as the loaders of its nodes see it.
class CCBContext {
public:
    CCBContext(CCBLoad& load, std::string fileName, CCBAnimationManager* manager)
        : _load(load), _fileName(std::move(fileName)), _animationManager(manager)
    {}

    CCBInput& getInput() { return _input; }
    const std::string& getFileName() const { return _fileName; }
    const std::string& getCCBRootPath() const { return _load.rootPath; }
    cc::SpriteFrame* findSpriteFrame(const std::string& sheet, const std::string& name) const;   // no sheet: a file
    cc::Node* readEmbeddedFile(const std::string& file, const cc::Size& parentSize);

    CCBAnimationManager& getAnimationManager() { return *_animationManager; }
    bool isAnimated(const std::string& property) const { return _animatedProperties.contains(property); }
    // A file names the properties of its root that a file which embeds it may set.
    void allowOverride(const std::string& property) { _overridable.insert(property); }
    bool allowsOverride(const cc::Node* embeddedRoot, const std::string& property) const;

    // ---- whom names are meant for: native objects, or scripts, which get lists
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
    std::set<std::string> _animatedProperties;   // of the node whose properties come next
    std::set<std::string> _overridable;

private:
    ScriptLists& listsFor(TargetType target);
};

}
