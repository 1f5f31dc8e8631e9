#pragma once

#include "engine/3d/resource/AnimationResource.h"

#include <array>

namespace H3D {

class ModelPart;

/// Plays several animations on the joints and meshes of one model, each in its own stage. Stages of the same layer are
/// mixed by their weights. If these add up to less than 1, the lower layers get the rest. Additive stages are added on
/// top.
class AnimationController {
public:
    static constexpr unsigned stageCount = 16;

    void registerNode(ModelPart* node);
    void clearNodeList() { _nodes.clear(); }

    /// Without an animation, the stage is off. With a start node, it moves only that node and the nodes below it.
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
        /// Its share of the result, by the weights of all stages. Empty in a layer without weight.
        std::optional<float> share{};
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
