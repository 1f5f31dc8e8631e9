#include "engine/3d/scene/MeshNode.h"

#include "engine/3d/core/XMLDoc.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/3d/scene/ModelNode.h"

namespace H3D {

/// Where the ray hits the triangle, as a fraction of the ray's length from 0 to 1.
static std::optional<float> intersect(
    const Vec3f& origin, const Vec3f& direction, const Vec3f& a, const Vec3f& b, const Vec3f& c)
{
    const Vec3f edge1 = b - a, edge2 = c - a, fromCorner = origin - a;
    const Vec3f p = cross(direction, edge2), q = cross(fromCorner, edge1);
    const float determinant = edge1.dot(p);
    if (std::fabs(determinant) < epsilon) return {};
    const float u = fromCorner.dot(p) / determinant, v = direction.dot(q) / determinant, t = edge2.dot(q) / determinant;
    if (u >= 0 && v >= 0 && u + v <= 1 && t >= 0 && t <= 1) return t;
    return {};
}

std::optional<MeshNodeTpl> MeshNodeTpl::parse(const XMLNode& element)
{
    if (!element.has({"material", "batchStart", "batchCount", "vertRStart", "vertREnd"})) return {};
    const auto index = [&](const char* name) { return unsigned(element.integer(name)); };
    return MeshNodeTpl{Modules::resMan().add<MaterialResource>(element.text("material")), index("batchStart"),
        index("batchCount"), index("vertRStart"), index("vertREnd"), element.integer("lodLevel")};
}

bool MeshNode::hasTriangles() const
{
    const GeometryResource* geometry = getModel().getGeometry();
    if (!geometry) return false;
    const bool hasThem = geometry->holdsBatch(_settings.batchStart, _settings.batchCount);
    const auto indexCount = geometry->getData().indices.size();
    if (!hasThem && indexCount > 0 && !_isReported) {
        _isReported = true;
        Modules::log().write(LogMessage::Warning,
            "Mesh '%s' needs %u indices from %u on, but geometry '%s' has only %zu", getName().c_str(),
            _settings.batchCount, _settings.batchStart, geometry->getName().c_str(), indexCount);
    }
    return hasThem;
}

void MeshNode::measure(std::span<const Vec3f> positions)
{
    const unsigned first = _settings.vertRStart, last = _settings.vertREnd;
    const bool fits = first <= last && last < positions.size();
    _localBox = fits ? BoundingBox::around(positions.subspan(first, last - first + 1)).thickened() : BoundingBox();
    widen({});
}

void MeshNode::widen(const BoundingBox& margins)
{
    _bBox = BoundingBox{_localBox.min + margins.min, _localBox.max + margins.max}.transformed(getAbsTrans());
}

std::optional<int> MeshNode::getParamI(int param) const
{
    switch (param) {
    case MatResI: return handleOf(_settings.material);
    case BatchStartI: return _settings.batchStart;
    case BatchCountI: return _settings.batchCount;
    case VertRStartI: return _settings.vertRStart;
    case VertREndI: return _settings.vertREnd;
    case LodLevelI: return _settings.lodLevel;
    default: return {};
    }
}

bool MeshNode::setParamI(int param, int value)
{
    if (param == MatResI)
        assignResource(_settings.material, value, "Invalid handle in h3dSetNodeParamI for H3DMesh::MatResI");
    else if (param == LodLevelI) _settings.lodLevel = value;
    else return false;
    return true;
}

std::optional<Vec3f> MeshNode::checkIntersection(const Vec3f& origin, const Vec3f& direction) const
{
    if (_settings.lodLevel != 0 || !_bBox.intersectsSegment(origin, direction) || !hasTriangles()) return {};

    const Matrix4f toLocal = getAbsTrans().getInversed();
    const Vec3f localOrigin = toLocal * origin, localDirection = toLocal * (origin + direction) - localOrigin;
    const GeometryData& geometry = getModel().getGeometry()->getData();
    const auto& positions = geometry.positions;
    const auto indices = std::span(geometry.indices).subspan(_settings.batchStart, _settings.batchCount);
    std::optional<float> nearest;
    for (std::size_t i = 0; i + 3 <= indices.size(); i += 3) {
        const auto hit = intersect(
            localOrigin, localDirection, positions[indices[i]], positions[indices[i + 1]], positions[indices[i + 2]]);
        if (hit && *hit < nearest.value_or(maxFloat)) nearest = hit;
    }
    if (!nearest) return {};
    return getAbsTrans() * (localOrigin + localDirection * *nearest);
}

bool MeshNode::canAttach(const SceneNode& parent) const
{
    const NodeType type = parent.getType();
    return type == NodeType::Model || type == NodeType::Mesh || type == NodeType::Joint;
}

}
