#include "engine/3d/resource/GeometryResource.h"

#include "engine/3d/device/RenderDevice.h"

#include <algorithm>

namespace H3D {

GeometryResource::GeometryResource(const GeometryResource& other)
    : Resource(other), _data(other._data), _indices16(other._indices16)
{
    createBuffers();
}

bool GeometryResource::holdsBatch(unsigned start, unsigned count) const
{
    return _buffers && std::uint64_t(start) + count <= _data.indices.size();
}

void GeometryResource::bind(RenderDevice& device) const
{
    using Tan = VertexDataTan;
    using Static = VertexDataStatic;
    const auto& [indices, positions, tangents, statics] = *_buffers;
    device.setIndices(indices, _indices16 ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT);
    device.setVertices({
        {Attribute::vertPos, &positions, 3, sizeof(Vec3f), 0},
        {Attribute::normal, &tangents, 3, sizeof(Tan), offsetof(Tan, normal)},
        {Attribute::tangent, &tangents, 4, sizeof(Tan), offsetof(Tan, tangent)},
        {Attribute::joints, &statics, 4, sizeof(Static), offsetof(Static, joints)},
        {Attribute::weights, &statics, 4, sizeof(Static), offsetof(Static, weights)},
        {Attribute::texCoords0, &statics, 2, sizeof(Static), offsetof(Static, texCoords0)},
        {Attribute::texCoords1, &statics, 2, sizeof(Static), offsetof(Static, texCoords1)},
    });
}

void GeometryResource::updateDynamicVertData()
{
    if (!_buffers) return;
    _buffers->positions.upload(_data.positions);
    _buffers->tangents.upload(_data.tangents);
}

std::optional<int> GeometryResource::getElemCount(int elem) const
{
    if (elem == GeometryElem) return 1;
    return {};
}

std::optional<int> GeometryResource::getElemParamI(const ElemParam& which) const
{
    if (which.is(GeometryElem, GeoIndexCountI)) return _data.indices.size();
    if (which.is(GeometryElem, GeoVertexCountI)) return _data.positions.size();
    if (which.is(GeometryElem, GeoIndices16I)) return _indices16;
    return {};
}

std::span<std::byte> GeometryResource::mapStream(int elem, int elemIdx, int stream, bool read, bool write)
{
    const bool isKnown = elem == GeometryElem && stream >= GeoIndexStream && stream <= GeoVertStaticStream;
    if (!isKnown || (!read && !write)) return Resource::mapStream(elem, elemIdx, stream, read, write);
    _changingStream = write ? stream : 0;
    switch (stream) {
    case GeoIndexStream: return std::as_writable_bytes(std::span(_data.indices));
    case GeoVertPosStream: return std::as_writable_bytes(std::span(_data.positions));
    case GeoVertTanStream: return std::as_writable_bytes(std::span(_data.tangents));
    default: return std::as_writable_bytes(std::span(_data.statics));
    }
}

void GeometryResource::unmapStream()
{
    const int stream = std::exchange(_changingStream, 0);
    const auto isVertex = [this](std::uint32_t index) { return index < _data.positions.size(); };
    if (stream == GeoIndexStream && !std::ranges::all_of(_data.indices, isVertex)) raiseError("Invalid index");
    else if (stream == GeoIndexStream || stream == GeoVertStaticStream) createBuffers();
    else if (stream) updateDynamicVertData();
}

bool GeometryResource::parse(std::string_view data)
{
    if (const char* error = _data.read(data, getName())) return raiseError(error);
    createBuffers();
    return true;
}

void GeometryResource::initDefault()
{
    _data = {};
    _indices16 = false;
    _buffers = nullptr;
}

void GeometryResource::createBuffers()
{
    const auto isShort = [](std::uint64_t number) { return number <= UINT16_MAX; };
    _indices16 = isShort(_data.indices.size()) && std::ranges::all_of(_data.indices, isShort);
    if (_data.positions.empty() || _data.indices.empty()) return;
    _buffers = std::make_unique<Buffers>();
    if (_indices16) _buffers->indices.upload(std::vector<std::uint16_t>(_data.indices.begin(), _data.indices.end()));
    else _buffers->indices.upload(_data.indices);
    _buffers->statics.upload(_data.statics);
    updateDynamicVertData();
}

}
