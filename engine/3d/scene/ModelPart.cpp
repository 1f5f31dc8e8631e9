#include "engine/3d/scene/ModelPart.h"

#include "engine/3d/scene/ModelNode.h"

namespace H3D {

ModelPart* ModelPart::of(SceneNode* node)
{
    const bool isPart = node->getType() == NodeType::Mesh || node->getType() == NodeType::Joint;
    return isPart ? static_cast<ModelPart*>(node) : nullptr;
}

void ModelPart::onAttach()
{
    const ModelPart* above = of(getParent());
    joinModel(above ? above->_model : static_cast<ModelNode*>(getParent()));
    _model->markNodeListDirty();
}

void ModelPart::onDetach() { _model->markNodeListDirty(); }

void ModelPart::joinModel(ModelNode* model)
{
    _model = model;
    for (SceneNode* child : getChildren())
        if (ModelPart* part = of(child)) part->joinModel(model);
}

}
