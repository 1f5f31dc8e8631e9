#pragma once

#include "engine/3d/resource/AnimationResource.h"

#include <array>

namespace H3D {

class ModelPart;

/// Plays several animations on the joints and meshes of one model, each in a stage of its own. Stages of one layer
/// share it by their weights, a higher layer leaves to the lower ones what its weights lack to 1, and additive stages
/// come on top.
class AnimationController {
public:
    static constexpr unsigned stageCount = 16;

    void registerNode(ModelPart* node);
    void clearNodeList() { _nodes.clear(); }

    /// Without an animation the stage is off. With a start node it moves only that one and those below.
    bool setupAnimStage(int stage, AnimationResource* animation, int layer, std::string_view startNode, bool additive);
    bool setAnimParams(int stage, float time, float weight);   // the time is in frames
    bool animate();                                            // false when there was nothing to do

private:
    struct AnimStage {
        RefPtr<AnimationResource> animation;
        int layer = 0;
        std::uint32_t startNodeHash = 0;
        bool additive = false;
        float time = 0, weight = 0;
        std::optional<float> share{};   // of the result, by the weights of all; none in a layer without weight
        std::optional<unsigned> mappedRevision{};   // of the animation, when the nodes were looked up in it
    };
    struct AnimCtrlNode {
        ModelPart* node;
        std::array<const AnimResEntity*, stageCount> stageEntities{};
    };

    void mapAnimRes(unsigned stage);
    void updateActiveList();
    void updateShares();
    std::optional<Frame> blend(const AnimCtrlNode& node) const;

    std::array<AnimStage, stageCount> _stages;
    std::vector<unsigned> _activeStages;   // in the order of blending
    std::vector<AnimCtrlNode> _nodes;
    bool _dirty = false;
};

}
