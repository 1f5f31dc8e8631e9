#pragma once

#include "engine/scene/node/Component.h"
#include "engine/scene/node/Node.h"

namespace ccs {

/// The visible part of a game object: a sprite, tile map, particle system, armature or layout. That node is a child of
/// the owner while the component is attached.
class ComRender : public cc::Component {
public:
    static ComRender* create() { return create(nullptr, "CCComRender"); }
    static ComRender* create(cc::Node* node, const std::string& name);
    static cc::Ref* createInstance() { return create(); }

    virtual cc::Node* getNode() const { return _node; }
    virtual void setNode(cc::Node* node);

    void onEnter() override;
    void onExit() override;
    bool serialize(const cc::Json& json) override;

private:
    cc::RefPtr<cc::Node> _node;
};

}
