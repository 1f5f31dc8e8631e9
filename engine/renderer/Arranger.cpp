#include "engine/renderer/Arranger.h"

#include "engine/renderer/shader/GLProgramCache.h"

#include <algorithm>

namespace cc {

using enum RenderCommand::Type;

void Arranger::arrange()
{
    _joiner.startFrame();
    Group& frame = _list.groups.front();
    if (!arrange(frame)) return;   // as in most frames
    _quadsInDrawOrder.clear();
    gatherQuads(frame);
    _list.quads.swap(_quadsInDrawOrder);
    _list.quadCount = _list.quads.size();
}

/// From the outside in: a clip may get what others hold, and is arranged once it has all. False if nothing has moved.
bool Arranger::arrange(Group& group)
{
    bool hasMoved = !group.queue.isSorted();
    group.queue.sort();
    hasMoved |= joinQuads(group.queue);
    hasMoved |= joinClips(group.queue);
    if (group.stencil) hasMoved |= arrange(_list.groups[group.stencil]);
    for (const RenderCommand& command : group.queue)
        if (command.type == GROUP) hasMoved |= arrange(_list.groups[command.index]);
    return hasMoved;
}

/// Brings quads of one material, and clips of one kind, together.
bool Arranger::joinQuads(RenderQueue& queue)
{
    bool hasMoved = false;
    std::uint32_t last = 0;
    _joiner.clear();
    for (RenderCommand& command : queue) {
        command.run = findRun(command);
        hasMoved |= command.run < last;
        last = command.run;
    }
    if (hasMoved) queue.gather();
    return hasMoved;
}

/// Clips of one run become one: first all their stencils, then all that they clip.
bool Arranger::joinClips(RenderQueue& queue)
{
    bool hasMoved = false;
    const RenderCommand* last = nullptr;
    for (const RenderCommand& command : queue) {
        if (command.type != GROUP) continue;
        if (last && last->run == command.run) {
            Group &first = _list.groups[last->index], &next = _list.groups[command.index];
            first.queue.take(next.queue);
            _list.groups[first.stencil].queue.take(_list.groups[next.stencil].queue);
            hasMoved = true;
        } else last = &command;
    }
    return hasMoved;
}

std::uint32_t Arranger::findRun(const RenderCommand& command)
{
    if (!staysInPlace(command)) return _joiner.addOther();
    if (command.type == QUADS) return _joiner.add({command.material}, {&_list.quads[command.index], command.quadCount});
    const Group& group = _list.groups[command.index];
    const std::uint32_t kind = *group.clipKind ? *group.clipKind : ~command.index;   // like no other
    return _joiner.add({kind, true}, {&_list.quads[group.firstQuad], group.quadCount});
}

/// Whether it draws its quads, or parts of them, and nothing else.
bool Arranger::staysInPlace(const RenderCommand& command) const
{
    if (command.type == QUADS)   // a program of the game may put corners elsewhere
        return GLProgramCache::getInstance()->isBuiltin(_list.materials[command.material].program);
    if (command.type != GROUP) return false;
    const Group& group = _list.groups[command.index];
    const auto stay = [this](const Group& group) {
        return std::ranges::all_of(group.queue, [this](const RenderCommand& inner) { return staysInPlace(inner); });
    };
    return group.clipKind && group.quadCount && stay(group) && (!group.stencil || stay(_list.groups[group.stencil]));
}

/// Quads that are drawn together must lie together.
void Arranger::gatherQuads(Group& group)
{
    if (group.stencil) gatherQuads(_list.groups[group.stencil]);
    for (RenderCommand& command : group.queue) {
        if (command.type == GROUP) gatherQuads(_list.groups[command.index]);
        if (command.type != QUADS) continue;
        const auto first = _list.quads.begin() + command.index;
        command.index = std::uint32_t(_quadsInDrawOrder.size());
        _quadsInDrawOrder.insert(_quadsInDrawOrder.end(), first, first + command.quadCount);
    }
}

}
