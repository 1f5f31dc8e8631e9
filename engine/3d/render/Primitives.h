#pragma once

#include "engine/3d/core/Math.h"
#include "engine/3d/device/RenderDevice.h"

#include <vector>

namespace H3D {

/// The simple shapes that the renderer draws on its own: the volumes of lights, boxes, particles.
class Primitives {
public:
    static constexpr int particlesPerBatch = 64;   // limited by the size of the shaders' arrays

    /// A mesh of positions only.
    class Shape {
    public:
        void upload(const std::vector<Vec3f>& vertices, const std::vector<std::uint16_t>& indices,
            GLenum primitive = GL_TRIANGLES);
        void draw(RenderDevice& device) const;

    private:
        GPUBuffer _vertices, _indices{GL_ELEMENT_ARRAY_BUFFER};
        unsigned _indexCount = 0;
        GLenum _primitive = GL_TRIANGLES;
    };

    void init();
    void bindParticleQuads(RenderDevice& device) const;

    Shape cube;         // from 0 to 1
    Shape cubeEdges;    // as lines
    Shape sphere;       // of radius 1
    Shape cone;         // from the origin to a circle of radius 1 at z = -1
    Shape fullScreen;   // a triangle that covers 0 to 1

private:
    void buildSphere();
    void buildCone();
    void buildParticleQuads();

    GPUBuffer _particleVertices, _particleIndices{GL_ELEMENT_ARRAY_BUFFER};
};

}
