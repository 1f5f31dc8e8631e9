#include "engine/3d/resource/AnimationResource.h"

#include "engine/3d/resource/BinaryReader.h"

namespace H3D {

std::uint32_t hashName(std::string_view name)
{
    std::uint32_t hash = 0;
    for (const signed char character : name) hash = hash * 65599 + character;
    return hash;
}

Frame Frame::towards(const Frame& other, float t) const
{
    return {nlerp(rotation, other.rotation, t), lerp(translation, other.translation, t), lerp(scale, other.scale, t)};
}

const AnimResEntity* AnimationResource::findEntity(std::uint32_t nameHash) const
{
    const auto found = std::ranges::lower_bound(_entities, nameHash, {}, &AnimResEntity::nameHash);
    return found != _entities.end() && found->nameHash == nameHash ? &*found : nullptr;
}

std::optional<int> AnimationResource::getElemCount(int elem) const
{
    if (elem == EntityElem) return _entities.size();
    return {};
}

std::optional<int> AnimationResource::getElemParamI(const ElemParam& which) const
{
    if (which.is(EntityElem, EntFrameCountI)) return _frameCount;
    return {};
}

bool AnimationResource::parse(std::string_view data)
{
    constexpr const char* invalid = "Invalid animation resource";
    if (data.size() < 8 || !data.starts_with("H3DA")) return raiseError(invalid);
    BinaryReader in(data.substr(4));
    const std::uint32_t version = in.word();
    if (version != 2 && version != 3) return raiseError("Unsupported version of animation resource");

    _entities.resize(in.count(256));
    _frameCount = in.word();
    for (AnimResEntity& entity : _entities) {
        entity.nameHash = hashName(in.name());
        const bool isStatic = version == 3 && in.little<std::uint8_t>();
        entity.frames.resize(in.fitting(isStatic ? 1 : _frameCount, 40));
        for (Frame& frame : entity.frames)
            frame = {{in.number(), in.number(), in.number(), in.number()}, in.vector(), in.vector()};
    }
    if (in.isCut()) return raiseError(invalid);
    std::ranges::stable_sort(_entities, {}, &AnimResEntity::nameHash);
    return true;
}

void AnimationResource::initDefault()
{
    _frameCount = 0;
    _entities.clear();
}

}
