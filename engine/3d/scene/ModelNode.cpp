#include "engine/3d/scene/ModelNode.h"

#include "engine/3d/core/StatManager.h"
#include "engine/3d/core/XMLDoc.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/3d/scene/JointNode.h"
#include "engine/3d/scene/MeshNode.h"

namespace H3D {

std::optional<ModelNodeTpl> ModelNodeTpl::parse(const XMLNode& element)
{
    if (!element.has({"geometry"})) return {};
    const auto distance = [&](const char* name) { return element.number(name, maxFloat); };
    return ModelNodeTpl{Modules::resMan().add<GeometryResource>(element.text("geometry")),
        element.isTrue("softwareSkinning"),
        {distance("lodDist1"), distance("lodDist2"), distance("lodDist3"), distance("lodDist4")}};
}

ModelNode::ModelNode(const ModelNodeTpl& tpl)
    : SceneNode(NodeType::Model), _softwareSkinning(tpl.softwareSkinning), _lodDists(tpl.lodDists)
{
    if (tpl.geometry) setGeometryRes(tpl.geometry);
}

void ModelNode::setupAnimStage(
    int stage, AnimationResource* animation, int layer, std::string_view startNode, bool additive)
{
    if (_animationController.setupAnimStage(stage, animation, layer, startNode, additive)) markDirty();
}

void ModelNode::setAnimParams(int stage, float time, float weight)
{
    if (_animationController.setAnimParams(stage, time, weight)) markDirty();
}

bool ModelNode::setMorphParam(std::string_view targetName, float weight)
{
    if (_morphers.empty()) return false;
    bool isFound = false;
    for (Morpher& morpher : _morphers) {
        if (!targetName.empty() && targetName != morpher.name) continue;
        morpher.weight = weight;
        isFound = true;
    }
    _morpherDirty = true;
    markDirty();
    return isFound;
}

void ModelNode::update(int flags)
{
    updateNodeList();
    if (flags & Animation && _animationController.animate()) {
        _skinningDirty = true;
        markDirty();
    }
    updateTree();
    if (flags & Geometry) updateGeometry();
}

void ModelNode::setCustomInstData(std::span<const float> data, int slot)
{
    if (const auto effect = BreathEffect::create(data)) _effects[slot] = *effect;
    else _effects.erase(slot);
}

Vec4f ModelNode::getCustomInstData() const
{
    return _effects.empty() ? Vec4f(0, 0, 0, 1) : _effects.begin()->second.getValue();
}

void ModelNode::onGeometryLoaded(GeometryResource& geometry)
{
    if (&geometry != (_baseGeometry ? _baseGeometry : _geometry)) return;
    const auto before = _morphers;
    setGeometryRes(&geometry);
    for (const Morpher& old : before)   // the geometry may have been loaded again
        for (Morpher& morpher : _morphers)
            if (morpher.name == old.name) morpher.weight = old.weight;
    _morpherDirty = true;
    update(Geometry);
}

std::optional<int> ModelNode::getParamI(int param) const
{
    if (param == GeoResI) return handleOf(_geometry);
    if (param == SWSkinningI) return _softwareSkinning;
    return {};
}

bool ModelNode::setParamI(int param, int value)
{
    if (param == GeoResI) {
        if (auto* geometry = Modules::resMan().resolve<GeometryResource>(value)) setGeometryRes(geometry);
        else Modules::setError("Invalid handle in h3dSetNodeParamI for H3DModel::GeoResI");
    }
    if (param == SWSkinningI) setSoftwareSkinning(value != 0);
    return param == GeoResI || param == SWSkinningI;
}

float* ModelNode::findParamF(int param, int)
{
    const unsigned level = unsigned(param) - LodDist1F;
    return level < _lodDists.size() ? &_lodDists[level] : nullptr;
}

int ModelNode::calcLodLevel(const Vec3f& viewPos) const
{
    const float distance = (translationOf(getAbsTrans()) - viewPos).length();
    return std::ranges::find_if(_lodDists, [&](float limit) { return distance < limit; }) - _lodDists.begin();
}

void ModelNode::markNodeListDirty()
{
    _nodeListDirty = true;
    requestUpdate();
}

void ModelNode::poseJoint(unsigned index, const Matrix4f& inModel)
{
    // The geometry may have been loaded again since _skinMatRows was filled.
    if (index >= _skinMatRows.size() / 3 || index >= _geometry->getData().joints.size()) return;
    const Matrix4f skinning = fastMult43(inModel, _geometry->getData().joints[index].invBindMatrix);
    for (int row = 0; row < 3; ++row)
        _skinMatRows[3 * index + row] = {
            skinning.m[row], skinning.m[4 + row], skinning.m[8 + row], skinning.m[12 + row]};
}

void ModelNode::onPostUpdate()
{
    updateNodeList();
    if (!_shapeDirty || !_geometry) return;
    _shapeDirty = false;
    for (MeshNode* mesh : _meshes) mesh->measure(_geometry->getData().positions);
}

void ModelNode::onFinishedUpdate()
{
    if (!_softwareSkinning && _geometry && !_joints.empty()) widenMeshesToPose();
    _bBox = {};
    for (const MeshNode* mesh : _meshes) _bBox.makeUnion(mesh->getBBox());
}

void ModelNode::setGeometryRes(RefPtr<GeometryResource> geometry)
{
    const GeometryData& data = geometry->getData();
    _skinMatRows.clear();
    for (std::size_t i = 0; i < data.joints.size(); ++i)
        _skinMatRows.insert(_skinMatRows.end(), {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}});
    _morphers.clear();
    for (const MorphTarget& target : data.morphTargets) _morphers.push_back({target.name});

    dropOwnGeometry();
    _geometry = geometry;
    if (geometry->isLoaded() && (_softwareSkinning || !_morphers.empty())) {
        _baseGeometry = geometry;
        _geometry = static_cast<GeometryResource*>(Modules::resMan().cloneResource(*geometry, ""));
        // Gives up the script's reference, since no script knows the copy.
        Modules::resMan().removeResource(*_geometry);
    }
    _skinningDirty = true;
    markNodeListDirty();
    markDirty();
}

/// Removes the copy of the geometry, since no script knows it.
void ModelNode::dropOwnGeometry()
{
    if (!_baseGeometry) return;
    _baseGeometry = nullptr;
    const Resource* own = std::exchange(_geometry, nullptr);
    Modules::resMan().releaseIfUnused(own);
}

void ModelNode::setSoftwareSkinning(bool on)
{
    _softwareSkinning = on;
    _skinningDirty |= on;
    if (on && _geometry && !_baseGeometry) setGeometryRes(_geometry);
    if (!on && _baseGeometry && _morphers.empty()) setGeometryRes(_baseGeometry);
}

void ModelNode::updateNodeList()
{
    if (!_nodeListDirty) return;
    _nodeListDirty = false;
    _meshes.clear();
    _joints.clear();
    _animationController.clearNodeList();
    listPartsBelow(*this);
    _shapeDirty = true;
}

void ModelNode::listPartsBelow(const SceneNode& node)
{
    for (SceneNode* child : node.getChildren()) {
        ModelPart* part = ModelPart::of(child);
        if (!part) continue;
        if (part->getType() == NodeType::Mesh) _meshes.push_back(static_cast<MeshNode*>(part));
        else _joints.push_back(static_cast<JointNode*>(part));
        _animationController.registerNode(part);
        listPartsBelow(*part);
    }
}

/// Enlarges the meshes' boxes by as much as the joints extend beyond their rest pose. That is far cheaper than to check
/// all vertices.
void ModelNode::widenMeshesToPose()
{
    const BoundingBox& atRest = _geometry->getData().skeletonBox;
    BoundingBox posed = atRest;
    for (const JointNode* joint : _joints) posed.include(joint->getPositionInModel());
    for (MeshNode* mesh : _meshes) mesh->widen({posed.min - atRest.min, posed.max - atRest.max});
}

void ModelNode::updateGeometry()
{
    const bool hasChanged = _morpherDirty || (_skinningDirty && _softwareSkinning);
    _morpherDirty = _skinningDirty = false;
    if (!hasChanged || !_baseGeometry) return;
    const GeometryData& base = _baseGeometry->getData();
    if (base.positions.size() != _geometry->getPositions().size()) return;   // one of them was unloaded

    const StatManager::Stopwatch stopwatch(StatManager::GeoUpdateTime);
    std::ranges::copy(base.positions, _geometry->getPositions().begin());
    std::ranges::copy(base.tangents, _geometry->getTangents().begin());
    const bool isMorphed = morph();
    if (_softwareSkinning) {
        skin();
    } else if (isMorphed) {
        for (VertexDataTan& vertex : _geometry->getTangents()) {
            vertex.normal.normalize();
            vertex.tangent.normalize();
        }
    }
    _geometry->updateDynamicVertData();
    _shapeDirty = true;
    requestUpdate();
}

/// False if no morph target has a weight.
bool ModelNode::morph()
{
    const auto& targets = _geometry->getData().morphTargets;
    const auto positions = _geometry->getPositions();
    const auto tangents = _geometry->getTangents();
    bool isMorphed = false;
    for (std::size_t i = 0; i < std::min(_morphers.size(), targets.size()); ++i) {
        const float weight = _morphers[i].weight;
        if (!(weight > epsilon)) continue;
        isMorphed = true;
        for (const MorphDiff& diff : targets[i].diffs) {
            positions[diff.vertexIndex] += diff.position * weight;
            tangents[diff.vertexIndex].normal += diff.normal * weight;
            tangents[diff.vertexIndex].tangent += diff.tangent * weight;
        }
    }
    return isMorphed;
}

void ModelNode::skin()
{
    const auto& statics = _geometry->getData().statics;
    const auto positions = _geometry->getPositions();
    const auto tangents = _geometry->getTangents();
    for (std::size_t i = 0; i < statics.size(); ++i) {
        Vec4f rows[3];
        for (int k = 0; k < 4; ++k) {
            const std::size_t first = 3 * std::size_t(statics[i].joints[k]);
            const float weight = statics[i].weights[k];
            if (weight == 0 || first >= _skinMatRows.size()) continue;
            for (int r = 0; r < 3; ++r) {
                const Vec4f &sum = rows[r], &row = _skinMatRows[first + r];
                rows[r] = {
                    sum.x + row.x * weight, sum.y + row.y * weight, sum.z + row.z * weight, sum.w + row.w * weight};
            }
        }
        const auto bend = [&](Vec3f& v, float w) {
            const auto times = [&](const Vec4f& row) { return row.x * v.x + row.y * v.y + row.z * v.z + row.w * w; };
            v = {times(rows[0]), times(rows[1]), times(rows[2])};
        };
        bend(positions[i], 1);
        bend(tangents[i].normal, 0);
        bend(tangents[i].tangent, 0);
    }
}

}
