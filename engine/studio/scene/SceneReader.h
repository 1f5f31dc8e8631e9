#pragma once

#include "engine/base/Shared.h"
#include "engine/base/WeakPtr.h"
#include "engine/file/Json.h"
#include "engine/scene/node/Node.h"

namespace ccs {

class ComRender;

/// Creates a tree of nodes with their components from a scene file of the studio editor.
class SceneReader : public cc::ScriptObject, public cc::Shared<SceneReader> {
public:
    /// The type of node for a game object with a visible part.
    enum class AttachComponentType {
        EMPTY_NODE,   // a plain node with a ComRender
        RENDER_NODE   // the sprite, tile map and so on; any other number has the same effect
    };

    static void destroyInstance();   // also removes the triggers, and stops all sound
    static const char* sceneReaderVersion() { return "1.0.0.0"; }

    /// Returns the root, or null. Passes the triggers of the file to `__onParseConfig`.
    cc::Node* createNodeWithSceneFile(const std::string& fileName, AttachComponentType type = defaultType);
    AttachComponentType getAttachComponentType() const { return defaultType; }   // the default type
    /// Searches the last scene, depth first. Returns null when there is no such node, or when the scene is destroyed.
    cc::Node* getNodeByTag(int tag) const;

    /// Called for each component after it was read. The component is null if its class is unknown.
    using Target = std::function<void(cc::Ref* component, const cc::Json& entry)>;
    void setTarget(Target target) { _target = std::move(target); }

private:
    friend Shared;
    static constexpr auto defaultType = AttachComponentType::EMPTY_NODE;
    struct Components {
        ComRender* render = nullptr;   // the last one in the list
        std::vector<cc::Component*> others;
    };

    SceneReader();
    cc::Node* createObject(cc::Json object, cc::Node* parent, AttachComponentType type) const;
    Components createComponents(cc::Json object) const;

    Target _target;
    cc::WeakPtr<cc::Node> _root;
};

}
