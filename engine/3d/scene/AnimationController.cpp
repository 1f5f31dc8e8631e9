#include "engine/3d/scene/AnimationController.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/core/StatManager.h"
#include "engine/3d/scene/ModelPart.h"

#include <algorithm>

namespace H3D {

namespace {

bool isAtOrBelow(SceneNode* node, std::uint32_t nameHash)
{
    for (; ModelPart::of(node); node = node->getParent())
        if (hashName(node->getName()) == nameHash) return true;
    return false;
}

/// The time wraps around at the end. The last frame isn't interpolated with the first one, but held.
Frame sample(const std::vector<Frame>& frames, float time, bool wholeFrames)
{
    time = time > 0 ? std::min(time, 4e9f) : 0;
    const std::size_t index = unsigned(time) % frames.size();
    if (wholeFrames) return frames[index];
    return frames[index].towards(frames[std::min(index + 1, frames.size() - 1)], time - std::floor(time));
}

/// Adds the difference between `reference` and `frame` to `base`.
Frame withAdded(const Frame& base, const Frame& frame, const Frame& reference)
{
    const Vec3f &own = base.scale, &now = frame.scale, &first = reference.scale;
    return {base.rotation * (inverted(reference.rotation) * frame.rotation),
        base.translation + (frame.translation - reference.translation),
        {own.x * now.x / first.x, own.y * now.y / first.y, own.z * now.z / first.z}};
}

}

void AnimationController::registerNode(ModelPart* node)
{
    _nodes.push_back({node});
    for (AnimStage& stage : _stages) stage.mappedRevision.reset();
}

bool AnimationController::setupAnimStage(
    int stage, AnimationResource* animation, int layer, std::string_view startNode, bool additive)
{
    if (unsigned(stage) >= stageCount) {
        Modules::setError("Invalid stage in h3dSetupModelAnimStage");
        return false;
    }
    _stages[stage] = {animation, layer, hashName(startNode), additive};
    _dirty = true;
    updateActiveList();
    return setAnimParams(stage, 0, 1);
}

bool AnimationController::setAnimParams(int stage, float time, float weight)
{
    if (unsigned(stage) >= stageCount) {
        Modules::setError("Invalid stage in h3dSetModelAnimParams");
        return false;
    }
    if (!_stages[stage].animation) return false;
    _stages[stage].time = time;
    _stages[stage].weight = weight;
    _dirty = true;
    return true;
}

bool AnimationController::animate()
{
    for (const unsigned stage : _activeStages) mapAnimRes(stage);
    if (!_dirty || _activeStages.empty()) return false;
    const StatManager::Stopwatch stopwatch(StatManager::AnimationTime);
    updateShares();
    for (const AnimCtrlNode& node : _nodes)
        if (const auto frame = blend(node)) node.node->setAnimatedTransform(frame->toMatrix());
    _dirty = false;
    return true;
}

/// Looks up the animation's data for each node, unless that was done since the animation was loaded.
void AnimationController::mapAnimRes(unsigned index)
{
    AnimStage& stage = _stages[index];
    const unsigned revision = stage.animation->getRevision();
    if (stage.mappedRevision == revision) return;
    stage.mappedRevision = revision;
    for (auto& [node, entities] : _nodes) {
        const bool isMoved = !stage.startNodeHash || isAtOrBelow(node, stage.startNodeHash);
        const AnimResEntity* entity = isMoved ? stage.animation->findEntity(hashName(node->getName())) : nullptr;
        entities[index] = entity && !entity->frames.empty() ? entity : nullptr;
    }
    _dirty = true;
}

/// Sorts from the highest layer to the lowest, and within a layer from the last stage to the first. Additive stages
/// follow in ascending order.
void AnimationController::updateActiveList()
{
    _activeStages.clear();
    for (unsigned i = 0; i < stageCount; ++i) {
        if (!_stages[i].animation || _stages[i].additive) continue;
        const auto isNoHigher = [&](unsigned other) { return _stages[other].layer <= _stages[i].layer; };
        _activeStages.insert(std::ranges::find_if(_activeStages, isNoHigher), i);
    }
    for (unsigned i = 0; i < stageCount; ++i)
        if (_stages[i].animation && _stages[i].additive) _activeStages.push_back(i);
}

void AnimationController::updateShares()
{
    float remaining = 1;
    for (auto first = _activeStages.begin(); first != _activeStages.end();) {
        const int layer = _stages[*first].layer;
        const auto end =
            std::find_if(first, _activeStages.end(), [&](unsigned i) { return _stages[i].layer != layer; });
        float sum = 0;
        for (const unsigned i : std::span(first, end)) sum += _stages[i].weight;
        for (const unsigned i : std::span(first, end)) {
            AnimStage& stage = _stages[i];
            if (sum < epsilon) stage.share.reset();
            else stage.share = stage.additive ? stage.weight : remaining * stage.weight / sum;
        }
        remaining *= std::max(1 - sum, 0.0f);
        first = end;
    }
}

std::optional<Frame> AnimationController::blend(const AnimCtrlNode& node) const
{
    const bool isFast = Modules::config().fastAnimation;
    std::optional<Frame> result;
    for (const unsigned i : _activeStages) {
        const AnimStage& stage = _stages[i];
        const AnimResEntity* entity = node.stageEntities[i];
        if (!entity) continue;
        const Frame frame = sample(entity->frames, stage.time, isFast);
        if (isFast && _activeStages.size() == 1) return frame;   // its weight doesn't matter
        if (!stage.share) continue;
        if (!stage.additive) result = result ? result->towards(frame, *stage.share) : frame;
        else if (result) result = result->towards(withAdded(*result, frame, entity->frames[0]), *stage.share);
    }
    return result;
}

}
