#pragma once

#include "engine/renderer/DrawList.h"
#include "engine/renderer/QuadJoiner.h"

namespace cc {

/// Sorts the commands of a frame by global Z order. Commands that can share a draw call are moved next to each other,
/// where that doesn't change the image.
class DrawSorter {
public:
    explicit DrawSorter(DrawList& list) : _list(list) {}
    void sort();

private:
    using Group = DrawList::Group;

    bool sort(Group& group);
    bool joinQuads(RenderQueue& queue);
    bool joinClips(RenderQueue& queue);
    std::uint32_t findRun(const RenderCommand& command);
    bool staysInQuads(const RenderCommand& command) const;
    void gatherQuads(Group& group);

    DrawList& _list;
    QuadJoiner _joiner;
    std::vector<V3F_C4B_T2F_Quad> _quadsInDrawOrder;
};

}
