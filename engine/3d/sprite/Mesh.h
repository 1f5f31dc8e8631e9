#pragma once

#include "engine/3d/sprite/RenderMeshData.h"
#include "engine/base/Ref.h"
#include "engine/renderer/gl/GLName.h"

#include <optional>

namespace cc {

/// Triangles in the memory of the GPU, with a copy in main memory for `restore`.
class Mesh : public Ref {
public:
    /// Three numbers for each position and normal, two for each texture coordinate. Null if the lengths of the lists
    /// don't match.
    static Mesh* create(const std::vector<float>& positions, const std::vector<float>& normals,
        const std::vector<float>& texcoords, const std::vector<std::uint16_t>& indices);
    bool init(const std::vector<float>& positions, const std::vector<float>& normals,
        const std::vector<float>& texcoords, const std::vector<std::uint16_t>& indices);
    void restore();   // after the GL context was lost

    std::span<const MeshVertexAttrib> getMeshVertexAttribs() const { return _renderData.vertexAttribs; }
    std::ptrdiff_t getMeshVertexAttribCount() const { return _renderData.vertexAttribs.size(); }
    std::optional<MeshVertexAttrib> getMeshVertexAttribute(int index) const;
    bool hasVertexAttrib(int attrib) const { return _renderData.hasVertexAttrib(attrib); }
    int getVertexSizeInBytes() const { return _renderData.vertexSizeBytes; }
    std::ptrdiff_t getIndexCount() const { return _renderData.indices.size(); }
    GLenum getPrimitiveType() const { return GL_TRIANGLES; }
    GLenum getIndexFormat() const { return GL_UNSIGNED_SHORT; }
    GLuint getVertexBuffer() const { return _vertexBuffer; }
    GLuint getIndexBuffer() const { return _indexBuffer; }

private:
    RenderMeshData _renderData;
    GLBuffer _vertexBuffer, _indexBuffer;
};

}
