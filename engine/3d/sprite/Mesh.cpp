#include "engine/3d/sprite/Mesh.h"

#include "engine/renderer/gl/GLState.h"

namespace cc {

namespace {

template<class T> void upload(GLenum target, GLuint buffer, const std::vector<T>& elements)
{
    glBindBuffer(target, buffer);
    glBufferData(target, elements.size() * sizeof(T), elements.data(), GL_STATIC_DRAW);
    glBindBuffer(target, 0);
}

}

Mesh* Mesh::create(const std::vector<float>& positions, const std::vector<float>& normals,
    const std::vector<float>& texcoords, const std::vector<std::uint16_t>& indices)
{
    return createWithInit<Mesh>(positions, normals, texcoords, indices);
}

bool Mesh::init(const std::vector<float>& positions, const std::vector<float>& normals,
    const std::vector<float>& texcoords, const std::vector<std::uint16_t>& indices)
{
    if (!_renderData.initFrom(positions, normals, texcoords, indices)) return false;
    restore();
    return true;
}

void Mesh::restore()
{
    _vertexBuffer = {};
    _indexBuffer = {};
    upload(GL_ARRAY_BUFFER, _vertexBuffer, _renderData.vertices);
    upload(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer, _renderData.indices);
}

std::optional<MeshVertexAttrib> Mesh::getMeshVertexAttribute(int index) const
{
    if (index < 0 || index >= getMeshVertexAttribCount()) return {};
    return _renderData.vertexAttribs[index];
}

}
