#pragma once

#include "engine/3d/scene/ModelPart.h"

namespace H3D {

class XMLNode;

struct JointNodeTpl {
    static std::optional<JointNodeTpl> parse(const XMLNode& element);

    unsigned jointIndex = 0;   // among the joints of the geometry
};

/// A bone of a model. The vertices that have its index move with it.
class JointNode : public ModelPart {
public:
    enum Param { JointIndexI = 400 };

    explicit JointNode(const JointNodeTpl& tpl) : ModelPart(NodeType::Joint), _jointIndex(tpl.jointIndex) {}

    Vec3f getPositionInModel() const { return translationOf(_relModelMat); }
    std::optional<int> getParamI(int param) const override;

private:
    bool canAttach(const SceneNode& parent) const override;
    void onTransformSet() override;
    void onPostUpdate() override;

    unsigned _jointIndex;
    Matrix4f _relModelMat;
};

}
