#pragma once

#include "engine/3d/resource/GeometryResource.h"
#include "engine/3d/scene/AnimationController.h"
#include "engine/3d/scene/BreathEffect.h"
#include "engine/3d/scene/SceneNode.h"

#include <map>

namespace H3D {

class JointNode;
class MeshNode;
class XMLNode;

struct ModelNodeTpl {
    static std::optional<ModelNodeTpl> parse(const XMLNode& element);

    RefPtr<GeometryResource> geometry;
    bool softwareSkinning = false;
    /// Distances from the camera at which the levels of detail 1 to 4 begin.
    std::array<float, 4> lodDists{maxFloat, maxFloat, maxFloat, maxFloat};
};

/// An instance of a geometry. The meshes below it draw the geometry, and the joints below it deform it. A shader does
/// the skinning, or the model itself does it on its own copy of the geometry. Morphing needs such a copy, too.
class ModelNode : public SceneNode {
public:
    enum Param { GeoResI = 200, SWSkinningI, LodDist1F };
    enum UpdateFlag { Animation = 1, Geometry = 2 };

    explicit ModelNode(const ModelNodeTpl& tpl);
    ~ModelNode() override { dropOwnGeometry(); }

    // These take effect with the next `update`.
    void setupAnimStage(int stage, AnimationResource* animation, int layer, std::string_view startNode, bool additive);
    void setAnimParams(int stage, float time, float weight);
    bool setMorphParam(std::string_view targetName, float weight);   // an empty name means all targets
    void update(int flags);

    /// Called for any geometry; ignored if it isn't that of this model.
    void onGeometryLoaded(GeometryResource& geometry);

    void setCustomInstData(std::span<const float> data, int slot);
    void removeCustomInstData(int slot) { _effects.erase(slot); }
    Vec4f getCustomInstData() const;   // of the effect in the lowest slot; (0, 0, 0, 1) without effects

    const GeometryResource* getGeometry() const { return _geometry; }
    std::span<const Vec4f> getSkinMatRows() const { return _skinMatRows; }   // three for each joint of the geometry

    std::optional<int> getParamI(int param) const override;
    bool setParamI(int param, int value) override;
    float* findParamF(int param, int compIdx) override;
    int calcLodLevel(const Vec3f& viewPos) const override;

    // ---- for its meshes and joints
    void markNodeListDirty();
    void markSkinningDirty() { _skinningDirty = true; }
    void poseJoint(unsigned index, const Matrix4f& inModel);

private:
    struct Morpher {
        std::string name;
        float weight = 0;
    };

    void onPostUpdate() override;
    void onFinishedUpdate() override;
    void setGeometryRes(RefPtr<GeometryResource> geometry);
    void dropOwnGeometry();
    void setSoftwareSkinning(bool on);
    void updateNodeList();
    void listPartsBelow(const SceneNode& node);
    void widenMeshesToPose();
    void updateGeometry();
    bool morph();
    void skin();

    RefPtr<GeometryResource> _geometry;       // the geometry that is drawn
    RefPtr<GeometryResource> _baseGeometry;   // the original if _geometry is a copy, else null
    bool _softwareSkinning;
    std::array<float, 4> _lodDists;
    std::vector<MeshNode*> _meshes;
    std::vector<JointNode*> _joints;
    std::vector<Vec4f> _skinMatRows;
    std::vector<Morpher> _morphers;   // one for each morph target
    AnimationController _animationController;
    std::map<int, BreathEffect> _effects;
    bool _nodeListDirty = false, _skinningDirty = false, _morpherDirty = false, _shapeDirty = false;
};

}
