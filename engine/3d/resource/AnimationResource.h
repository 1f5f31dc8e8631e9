#pragma once

#include "engine/3d/core/Math.h"
#include "engine/3d/resource/Resource.h"

namespace H3D {

namespace H3DAnimRes {
enum Param { EntityElem = 300, EntFrameCountI };
}

/// The hash by which animations find nodes. 0 for an empty name.
std::uint32_t hashName(std::string_view name);

/// The transformation of a node in one frame of an animation.
struct Frame {
    Quaternion rotation;
    Vec3f translation, scale;

    Frame towards(const Frame& other, float t) const;
    Matrix4f toMatrix() const { return compose(translation, rotation, scale); }
};

struct AnimResEntity {
    std::uint32_t nameHash = 0;
    std::vector<Frame> frames;   // only one if it does not move
};

/// How the joints and meshes of a model move, frame by frame.
class AnimationResource : public Resource {
public:
    static constexpr auto type = ResourceType::Animation;

    AnimationResource(const std::string& name, int flags) : Resource(type, "Animation", name, flags) {}
    RefPtr<Resource> clone() const override { return RefPtr<Resource>::adopt(new AnimationResource(*this)); }

    const AnimResEntity* findEntity(std::uint32_t nameHash) const;   // valid until the revision changes

    std::optional<int> getElemCount(int elem) const override;
    std::optional<int> getElemParamI(const ElemParam& which) const override;

private:
    using enum H3DAnimRes::Param;

    bool parse(std::string_view data) override;
    void initDefault() override;

    std::uint32_t _frameCount = 0;
    std::vector<AnimResEntity> _entities;   // sorted by nameHash
};

}
