#pragma once

#include "engine/renderer/Commands.h"

#include <cstdint>
#include <span>
#include <vector>

namespace cc {

/// Triangles as OpenGL wants them: each vertex is its position, then its normal and its texture coordinate, if any.
struct RenderMeshData {
    /// False unless there is a vertex, each list is empty or has an entry for each, and each index is that of a vertex.
    bool initFrom(std::span<const float> positions, std::span<const float> normals, std::span<const float> texcoords,
        std::span<const std::uint16_t> indices);
    bool hasVertexAttrib(int attrib) const;

    std::vector<float> vertices;
    std::vector<std::uint16_t> indices;
    std::vector<MeshVertexAttrib> vertexAttribs;
    int vertexSizeBytes = 0;
};

}
