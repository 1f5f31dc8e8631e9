#pragma once

#include "engine/3d/scene/SceneNode.h"

namespace H3D {

class ModelNode;

/// Base of meshes and joints: the nodes below a model that its animations move.
class ModelPart : public SceneNode {
public:
    static ModelPart* of(SceneNode* node);   // null for other nodes

    ModelNode& getModel() const { return *_model; }
    /// The model marks all its parts as moved afterwards.
    void setAnimatedTransform(const Matrix4f& matrix) { _relTrans = matrix; }

protected:
    using SceneNode::SceneNode;

private:
    void onAttach() override;
    void onDetach() override;
    void joinModel(ModelNode* model);

    ModelNode* _model = nullptr;   // set when the node is attached
};

}
