#include "engine/renderer/DrawList.h"

#include "engine/renderer/shader/GLProgramState.h"

#include <algorithm>

namespace cc {

using enum RenderCommand::Type;

void DrawList::addQuads(const QuadCommand& command)
{
    current().queue.push_back({.type = QUADS,
        .globalOrder = command.globalOrder,
        .index = std::uint32_t(quadCount),
        .quadCount = std::uint32_t(command.quads.size()),
        .material = addMaterial(command)});
    const auto inWorld = [&](const V3F_C4B_T2F& corner) {
        Vec3 position;
        command.modelView.transformPoint(corner.vertices, &position);
        return V3F_C4B_T2F{position, corner.colors, corner.texCoords};
    };
    auto* out = reserveQuads(command.quads.size());
    for (const auto& [tl, bl, tr, br] : command.quads) *out++ = {inWorld(tl), inWorld(bl), inWorld(tr), inWorld(br)};
}

void DrawList::addFunction(float globalOrder, DrawFunction function)
{
    current().queue.push_back({FUNCTION, globalOrder, std::uint32_t(functions.size())});
    functions.push_back(std::move(function));
}

void DrawList::pushGroup(GroupCommand command)
{
    keep(command.owner);
    if (command.isStencil) current().stencil = groupCount;
    else current().queue.push_back({GROUP, command.globalOrder, std::uint32_t(groupCount)});
    if (groupCount == groups.size()) groups.emplace_back();
    Group& group = groups[groupCount];
    group.parent = currentGroup;
    group.begin = std::move(command.begin);
    group.end = std::move(command.end);
    group.offscreen = command.offscreen || current().offscreen;
    group.stencil = 0;
    group.clipKind = command.clipKind;
    group.firstQuad = quadCount;
    group.quadCount = 0;
    currentGroup = groupCount++;
}

void DrawList::popGroup()
{
    Group& group = current();
    currentGroup = group.parent;
    if (group.clipKind && group.queue.empty()) {   // nothing to clip, so the stencil isn't needed either
        current().queue.pop_back();
        quadCount = group.firstQuad;
    }
    group.quadCount = quadCount - group.firstQuad;
}

void DrawList::keep(Ref* object)
{
    if (object) kept.emplace_back(object);
}

void DrawList::clear()
{
    for (std::size_t i = 0; i < groupCount; ++i) {
        groups[i].queue.clear();
        groups[i].begin = {};
        groups[i].end = {};
    }
    groupCount = 1;
    currentGroup = 0;
    functions.clear();
    materials.clear();
    quadCount = 0;
    kept.clear();
}

std::uint32_t DrawList::addMaterial(const QuadCommand& command)
{
    auto* state = command.glProgramState;
    if (!state) state = GLProgramState::getOrCreateWithGLProgramName(programNameFor(command.texture, true));
    Material material{.texture = command.texture, .program = state->getGLProgram(), .blend = command.blendFunc};
    if (state->getUniformCount()) {
        material.state = state;
        material.textColors = command.textColors;
    }
    constexpr std::size_t few = 16;   // search only the latest ones: enough for materials that alternate
    const auto recent = std::span(materials).last(std::min(materials.size(), few));
    const auto known = std::ranges::find(recent.rbegin(), recent.rend(), material);
    if (known != recent.rend()) return std::uint32_t(&*known - materials.data());
    materials.push_back(material);
    keep(material.texture);
    keep(material.program);
    keep(material.state);
    return std::uint32_t(materials.size() - 1);
}

V3F_C4B_T2F_Quad* DrawList::reserveQuads(std::size_t count)
{
    const std::size_t first = quadCount;
    quadCount += count;
    if (quadCount > quads.size()) quads.resize(std::max(quadCount, quads.size() * 2));
    return &quads[first];
}

}
