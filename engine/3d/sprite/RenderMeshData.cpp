#include "engine/3d/sprite/RenderMeshData.h"

#include "engine/renderer/shader/GLProgram.h"

#include <algorithm>

namespace cc {

bool RenderMeshData::initFrom(std::span<const float> positions, std::span<const float> normals,
    std::span<const float> texcoords, std::span<const std::uint16_t> newIndices)
{
    struct List {
        int attrib, size;
        std::span<const float> numbers;
    };
    const std::size_t count = positions.size() / 3;
    std::vector<List> lists{{GLProgram::VERTEX_ATTRIB_POSITION, 3, positions.first(count * 3)}};
    if (!normals.empty()) lists.push_back({GLProgram::VERTEX_ATTRIB_NORMAL, 3, normals});
    if (!texcoords.empty()) lists.push_back({GLProgram::VERTEX_ATTRIB_TEX_COORD, 2, texcoords});

    const auto isComplete = [count](const List& list) { return list.numbers.size() == count * list.size; };
    const auto isVertex = [count](std::size_t index) { return index < count; };
    if (count == 0 || !std::ranges::all_of(lists, isComplete) || !std::ranges::all_of(newIndices, isVertex))
        return false;

    *this = {};
    for (const List& list : lists) {
        vertexAttribs.push_back({list.size, GL_FLOAT, list.attrib, list.size * int(sizeof(float))});
        vertexSizeBytes += vertexAttribs.back().attribSizeBytes;
    }
    for (std::size_t vertex = 0; vertex < count; ++vertex)
        for (const List& list : lists)
            std::ranges::copy(list.numbers.subspan(vertex * list.size, list.size), std::back_inserter(vertices));
    indices.assign(newIndices.begin(), newIndices.end());
    return true;
}

bool RenderMeshData::hasVertexAttrib(int attrib) const
{
    return std::ranges::count(vertexAttribs, attrib, &MeshVertexAttrib::vertexAttrib) > 0;
}

}
