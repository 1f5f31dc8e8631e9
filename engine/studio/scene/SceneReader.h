#pragma once

#include "engine/2d/node/Node.h"
#include "engine/base/Shared.h"
#include "engine/base/WeakPtr.h"
#include "engine/file/Json.h"

namespace ccs {

class ComRender;

/// Makes a tree of nodes with their components of a scene file that the studio editor has exported.
class SceneReader : public cc::ScriptObject, public cc::Shared<SceneReader> {
public:
    /// What a game object that shows something becomes.
    enum class AttachComponentType {
        EMPTY_NODE,   // a plain node with a ComRender
        RENDER_NODE   // the sprite, map, ... itself; any other number means the same
    };

    static void destroyInstance();   // the triggers and all sound end with it
    static const char* sceneReaderVersion() { return "1.0.0.0"; }

    /// The root, or null. The file's triggers go to the TriggerMng.
    cc::Node* createNodeWithSceneFile(const std::string& fileName, AttachComponentType type = defaultType);
    AttachComponentType getAttachComponentType() const { return defaultType; }   // where a call names none
    cc::Node* getNodeByTag(int tag) const;   // in the last scene, the first branch first; null once its root is gone

    /// Hears of each entry for a component after it was read. For an unknown class the component is null.
    using Target = std::function<void(cc::Ref* component, const cc::Json& entry)>;
    void setTarget(Target target) { _target = std::move(target); }

private:
    friend Shared;
    static constexpr auto defaultType = AttachComponentType::EMPTY_NODE;
    struct Components {
        ComRender* render = nullptr;   // the last one
        std::vector<cc::Component*> others;
    };

    SceneReader();
    cc::Node* createObject(cc::Json object, cc::Node* parent, AttachComponentType type) const;
    Components createComponents(cc::Json object) const;

    Target _target;
    cc::WeakPtr<cc::Node> _root;
};

}
