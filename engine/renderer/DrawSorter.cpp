#include "engine/renderer/DrawSorter.h"

#include "engine/renderer/shader/GLProgramCache.h"

#include <algorithm>

namespace cc {

using enum RenderCommand::Type;

void DrawSorter::sort()
{
    _joiner.startFrame();
    Group& frame = _list.groups.front();
    if (!sort(frame)) return;   // nothing has moved, as in most frames
    _quadsInDrawOrder.resize(_list.quads.size());   // a shorter list would have to grow again in the next frame
    _list.quadCount = 0;
    gatherQuads(frame);
    _list.quads.swap(_quadsInDrawOrder);
}

/// Works from the outside in, because joinClips may move commands from one group to another before these are sorted.
/// Returns false if nothing has moved.
bool DrawSorter::sort(Group& group)
{
    bool hasMoved = !group.queue.isSorted();
    group.queue.sort();
    hasMoved |= joinQuads(group.queue);
    hasMoved |= joinClips(group.queue);
    if (group.stencil) hasMoved |= sort(_list.groups[group.stencil]);
    for (const RenderCommand& command : group.queue)
        if (command.type == GROUP) hasMoved |= sort(_list.groups[command.index]);
    return hasMoved;
}

/// Moves quads of the same material next to each other, and clips of the same kind.
bool DrawSorter::joinQuads(RenderQueue& queue)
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

/// Merges the clips of one run: first all stencils are drawn, then all clipped nodes.
bool DrawSorter::joinClips(RenderQueue& queue)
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

std::uint32_t DrawSorter::findRun(const RenderCommand& command)
{
    if (!staysInQuads(command)) return _joiner.addOther();
    if (command.type == QUADS) return _joiner.add({command.material}, {&_list.quads[command.index], command.quadCount});
    const Group& group = _list.groups[command.index];
    // A clip of kind 0 gets a unique kind, so that it is never merged.
    const std::uint32_t kind = *group.clipKind ? *group.clipKind : ~command.index;
    return _joiner.add({kind, true}, {&_list.quads[group.firstQuad], group.quadCount});
}

/// Whether the command can't draw outside its quads. Only then can the QuadJoiner compute which area it covers.
bool DrawSorter::staysInQuads(const RenderCommand& command) const
{
    if (command.type == QUADS)   // a vertex shader of the game may move the corners
        return GLProgramCache::getInstance()->isBuiltin(_list.materials[command.material].program);
    if (command.type != GROUP) return false;
    const Group& group = _list.groups[command.index];
    const auto allStay = [this](const Group& group) {
        return std::ranges::all_of(group.queue, [this](const RenderCommand& inner) { return staysInQuads(inner); });
    };
    return group.clipKind && group.quadCount && allStay(group) &&
           (!group.stencil || allStay(_list.groups[group.stencil]));
}

/// Sorts the quads as they are drawn, because the quads of one draw call must be consecutive in the buffer.
void DrawSorter::gatherQuads(Group& group)
{
    if (group.stencil) gatherQuads(_list.groups[group.stencil]);
    for (RenderCommand& command : group.queue) {
        if (command.type == GROUP) gatherQuads(_list.groups[command.index]);
        if (command.type != QUADS) continue;
        const auto first = _list.quads.begin() + command.index;
        command.index = std::uint32_t(_list.quadCount);
        std::copy_n(first, command.quadCount, _quadsInDrawOrder.begin() + command.index);
        _list.quadCount += command.quadCount;
    }
}

}
