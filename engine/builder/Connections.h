// Native objects are connected to a scene by the names that its designer gave to nodes and callbacks. The owner of a
// scene, its nodes and the helpers of a reader may implement any of these interfaces. Scripts get lists instead: see
// CCBReader.
#pragma once

#include "engine/base/Value.h"

#include <functional>

namespace cc {
class Node;
class Ref;
}

namespace ccb {

class NodeLoader;

/// The object for which a node or a callback has its name.
enum class TargetType { NONE, DOCUMENT_ROOT, OWNER };

inline cc::Ref* chooseTarget(TargetType type, cc::Ref* root, cc::Ref* owner)
{
    return type == TargetType::DOCUMENT_ROOT ? root : type == TargetType::OWNER ? owner : nullptr;
}

/// Gets named nodes, and properties that no loader knows. The functions return false if they don't use the value.
class CCBMemberVariableAssigner {
public:
    virtual bool assignMemberVariable(cc::Ref* target, const std::string& name, cc::Node* node) = 0;
    virtual bool assignCustomProperty(cc::Ref* /*target*/, const std::string& /*name*/, const cc::Value&)
    {
        return false;
    }

protected:
    ~CCBMemberVariableAssigner() = default;
};

/// Finds functions of a target by their names. Each function returns an empty one if there is none.
class CCBSelectorResolver {
public:
    using MenuHandler = std::function<void(cc::Ref* sender)>;
    using ControlHandler = std::function<void(cc::Ref* sender, int event)>;
    using KeyframeHandler = std::function<void(cc::Node* root)>;

    virtual MenuHandler resolveMenuItemSelector(cc::Ref* /*target*/, const std::string& /*name*/) { return {}; }
    virtual ControlHandler resolveControlSelector(cc::Ref* /*target*/, const std::string& /*name*/) { return {}; }
    virtual KeyframeHandler resolveCallFuncSelector(cc::Ref* /*target*/, const std::string& /*name*/) { return {}; }

protected:
    ~CCBSelectorResolver() = default;
};

/// Called for a node when all its properties and children are loaded.
class NodeLoaderListener {
public:
    virtual void afterNodeLoaded(cc::Node* node, NodeLoader* loader) = 0;

protected:
    ~NodeLoaderListener() = default;
};

}
