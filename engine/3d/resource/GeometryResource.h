#pragma once

#include "engine/3d/device/GPUBuffer.h"
#include "engine/3d/resource/GeometryData.h"
#include "engine/3d/resource/Resource.h"

#include <memory>

namespace H3D {

class RenderDevice;

namespace H3DGeoRes {
enum Param {
    GeometryElem = 200,
    GeoIndexCountI,
    GeoVertexCountI,
    GeoIndices16I,
    GeoIndexStream,
    GeoVertPosStream,
    GeoVertTanStream,
    GeoVertStaticStream
};
}

/// The vertices, triangles, skeleton and morph targets of a model, which all its meshes share. It keeps a copy of the
/// GPU's data, for ray casts and for skinning without a shader.
class GeometryResource : public Resource {
public:
    static constexpr auto type = ResourceType::Geometry;

    GeometryResource(const std::string& name, int flags) : Resource(type, "Geometry", name, flags) {}
    GeometryResource(const GeometryResource& other);
    RefPtr<Resource> clone() const override { return RefPtr<Resource>::adopt(new GeometryResource(*this)); }

    const GeometryData& getData() const { return _data; }
    bool holdsBatch(unsigned start, unsigned count) const;
    void bind(RenderDevice& device) const;   // call it only if holdsBatch is true

    // For writing. updateDynamicVertData uploads the changes to the GPU.
    std::span<Vec3f> getPositions() { return _data.positions; }
    std::span<VertexDataTan> getTangents() { return _data.tangents; }
    void updateDynamicVertData();

    std::optional<int> getElemCount(int elem) const override;
    std::optional<int> getElemParamI(const ElemParam& which) const override;
    /// Indices have 32 bits here, even if the GPU gets 16. If an index has no vertex, unmapStream empties the resource.
    std::span<std::byte> mapStream(int elem, int elemIdx, int stream, bool read, bool write) override;
    void unmapStream() override;

private:
    using enum H3DGeoRes::Param;

    struct Buffers {
        GPUBuffer indices{GL_ELEMENT_ARRAY_BUFFER}, positions, tangents, statics;
    };

    bool parse(std::string_view data) override;
    void initDefault() override;
    void createBuffers();

    GeometryData _data;
    bool _indices16 = false;
    int _changingStream = 0;             // 0 for none
    std::unique_ptr<Buffers> _buffers;   // null if there are no triangles
};

}
