#include "engine/3d/scene/JointNode.h"

#include "engine/3d/core/XMLDoc.h"
#include "engine/3d/scene/ModelNode.h"

namespace H3D {

std::optional<JointNodeTpl> JointNodeTpl::parse(const XMLNode& element)
{
    if (!element.has({"jointIndex"})) return {};
    return JointNodeTpl{unsigned(element.integer("jointIndex"))};
}

std::optional<int> JointNode::getParamI(int param) const
{
    if (param == JointIndexI) return _jointIndex;
    return {};
}

bool JointNode::canAttach(const SceneNode& parent) const
{
    return parent.getType() == NodeType::Model || parent.getType() == NodeType::Joint;
}

void JointNode::onTransformSet() { getModel().markSkinningDirty(); }

void JointNode::onPostUpdate()
{
    const bool isBelowJoint = getParent()->getType() == NodeType::Joint;
    _relModelMat = isBelowJoint ? fastMult43(static_cast<JointNode*>(getParent())->_relModelMat, _relTrans) : _relTrans;
    getModel().poseJoint(_jointIndex, _relModelMat);
}

}
