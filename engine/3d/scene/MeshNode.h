#pragma once

#include "engine/3d/resource/MaterialResource.h"
#include "engine/3d/scene/ModelPart.h"

namespace H3D {

struct MeshNodeTpl {
    static std::optional<MeshNodeTpl> parse(const XMLNode& element);

    RefPtr<MaterialResource> material;
    unsigned batchStart = 0, batchCount = 0;   // its range of indices in the geometry
    unsigned vertRStart = 0, vertREnd = 0;     // first and last vertex of these triangles
    int lodLevel = 0;
};

/// Draws some triangles of its model's geometry with one material.
class MeshNode : public ModelPart {
public:
    enum Param { MatResI = 300, BatchStartI, BatchCountI, VertRStartI, VertREndI, LodLevelI };

    explicit MeshNode(const MeshNodeTpl& tpl) : ModelPart(NodeType::Mesh), _settings(tpl) {}

    const MeshNodeTpl& getSettings() const { return _settings; }
    bool hasTriangles() const;                        // logs once if the geometry is loaded and has too few indices
    void measure(std::span<const Vec3f> positions);   // computes its bounding box from the vertices
    void widen(const BoundingBox& margins);           // updates the box in the world, enlarged for the current pose

    std::optional<int> getParamI(int param) const override;
    bool setParamI(int param, int value) override;
    bool isRenderable() const override { return true; }
    std::optional<Vec3f> checkIntersection(const Vec3f& origin, const Vec3f& direction) const override;

private:
    bool canAttach(const SceneNode& parent) const override;
    void onPostUpdate() override { widen({}); }

    MeshNodeTpl _settings;
    BoundingBox _localBox;
    mutable bool _isReported = false;
};

}
