#pragma once

#include <GLES2/gl2.h>

#include <cstdint>
#include <span>
#include <vector>

namespace cc {

/// One part of every vertex of a mesh.
struct MeshVertexAttrib {
    GLint size;   // in numbers
    GLenum type;
    int vertexAttrib;   // one of GLProgram::VERTEX_ATTRIB_...
    int attribSizeBytes;
};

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
