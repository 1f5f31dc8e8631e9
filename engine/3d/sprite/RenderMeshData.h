#pragma once

#include "engine/renderer/Commands.h"

#include <cstdint>
#include <span>
#include <vector>

namespace cc {

/// Triangles in OpenGL's format: for each vertex its position, then its normal and its texture coordinate, if any.
struct RenderMeshData {
    /// False if there are no vertices, if a list is neither empty nor has an entry for each vertex, or if an index is
    /// too high.
    bool initFrom(std::span<const float> positions, std::span<const float> normals, std::span<const float> texcoords,
        std::span<const std::uint16_t> indices);
    bool hasVertexAttrib(int attrib) const;

    std::vector<float> vertices;
    std::vector<std::uint16_t> indices;
    std::vector<MeshVertexAttrib> vertexAttribs;
    int vertexSizeBytes = 0;
};

}
