#include "engine/3d/render/Primitives.h"

namespace H3D {

using Indices = std::vector<std::uint16_t>;

void Primitives::Shape::upload(const std::vector<Vec3f>& vertices, const Indices& indices, GLenum primitive)
{
    _vertices.upload(vertices);
    _indices.upload(indices);
    _indexCount = indices.size();
    _primitive = primitive;
}

void Primitives::Shape::draw(RenderDevice& device) const
{
    device.setVertices({{Attribute::vertPos, &_vertices, 3, sizeof(Vec3f), 0}});
    device.setIndices(_indices, GL_UNSIGNED_SHORT);
    device.drawIndexed(0, _indexCount, _primitive);
}

void Primitives::init()
{
    const std::vector<Vec3f> corners = {
        {0, 0, 1}, {1, 0, 1}, {1, 1, 1}, {0, 1, 1}, {0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}};
    cubeEdges.upload(corners, {0, 1, 1, 2, 2, 3, 3, 0, 4, 5, 5, 6, 6, 7, 7, 4, 0, 4, 1, 5, 2, 6, 3, 7}, GL_LINES);
    cube.upload(corners,
        {0, 1, 2, 2, 3, 0, 1, 5, 6, 6, 2, 1, 5, 4, 7, 7, 6, 5, 4, 0, 3, 3, 7, 4, 3, 2, 6, 6, 7, 3, 4, 5, 1, 1, 0, 4});
    fullScreen.upload({{0, 0, 1}, {2, 0, 1}, {0, 2, 1}}, {0, 1, 2});
    buildSphere();
    buildCone();
    buildParticleQuads();
}

void Primitives::bindParticleQuads(RenderDevice& device) const
{
    device.setVertices({{Attribute::texCoords0, &_particleVertices, 2, sizeof(Vec3f), 0},
        {Attribute::parIdx, &_particleVertices, 1, sizeof(Vec3f), offsetof(Vec3f, z)}});
    device.setIndices(_particleIndices, GL_UNSIGNED_SHORT);
}

/// Builds an octahedron and divides each triangle into four, twice.
void Primitives::buildSphere()
{
    constexpr float s = 0.707f;
    std::vector<Vec3f> vertices = {{0, 1, 0}, {0, -1, 0}, {-s, 0, s}, {s, 0, s}, {s, 0, -s}, {-s, 0, -s}};
    Indices indices = {2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 2, 0, 2, 1, 3, 3, 1, 4, 4, 1, 5, 5, 1, 2};
    const auto addBetween = [&](int from, int to) {
        vertices.push_back(normalized(vertices[from] + vertices[to]));
        return std::uint16_t(vertices.size() - 1);
    };
    for (int pass = 0; pass < 2; ++pass) {
        const Indices coarse = std::exchange(indices, {});
        for (std::size_t i = 0; i < coarse.size(); i += 3) {
            const auto a = coarse[i], b = coarse[i + 1], c = coarse[i + 2];
            const auto ab = addBetween(a, b), bc = addBetween(b, c), ca = addBetween(c, a);
            indices.insert(indices.end(), {ab, bc, ca, a, ab, ca, ab, b, bc, bc, c, ca});
        }
    }
    sphere.upload(vertices, indices);
}

void Primitives::buildCone()
{
    constexpr std::uint16_t sides = 12;
    std::vector<Vec3f> vertices(1);
    Indices indices;
    for (std::uint16_t i = 1; i <= sides; ++i) {
        const float angle = (i - 1) * 360 / sides * degreesToRadians;
        const std::uint16_t next = i % sides + 1;
        vertices.push_back({-std::sin(angle), std::cos(angle), -1});
        indices.insert(indices.end(), {0, i, next});
        if (i > 1 && i < sides) indices.insert(indices.end(), {1, next, i});   // the base
    }
    cone.upload(vertices, indices);
}

/// Each vertex has a corner of the texture and the index of its particle.
void Primitives::buildParticleQuads()
{
    std::vector<Vec3f> vertices;
    Indices indices;
    for (float particle = 0; particle < particlesPerBatch; ++particle) {
        for (const int corner : {0, 1, 2, 2, 3, 0}) indices.push_back(vertices.size() + corner);
        vertices.insert(vertices.end(), {{0, 0, particle}, {1, 0, particle}, {1, 1, particle}, {0, 1, particle}});
    }
    _particleVertices.upload(vertices);
    _particleIndices.upload(indices);
}

}
