#pragma once

#include "engine/3d/core/Frustum.h"
#include "engine/3d/resource/MaterialResource.h"
#include "engine/3d/scene/SceneNode.h"

namespace H3D {

struct LightNodeTpl {
    static std::optional<LightNodeTpl> parse(const XMLNode& element);

    RefPtr<MaterialResource> material;   // may be null
    std::string lightingContext, shadowContext;
    float radius = 100;
    float fov = 90;   // degrees; a point light from 180 on, else a spot
    Vec3f color{1, 1, 1};
    float colorMultiplier = 1;
    int shadowMapCount = 0;   // only stored: OpenGL ES 2 draws no shadows
    float shadowSplitLambda = 0.5f, shadowMapBias = 0.005f;
};

/// A point light, or a spot that shines along its -z axis.
class LightNode : public SceneNode {
public:
    enum Param {
        MatResI = 500,
        RadiusF,
        FovF,
        ColorF3,
        ColorMultiplierF,
        ShadowMapCountI,
        ShadowSplitLambdaF,
        ShadowMapBiasF,
        LightingContextStr,
        ShadowContextStr
    };

    explicit LightNode(const LightNodeTpl& tpl) : SceneNode(NodeType::Light), _settings(tpl) {}

    const LightNodeTpl& getSettings() const { return _settings; }
    bool isSpot() const { return _settings.fov < 180; }
    const Frustum& getFrustum() const { return _frustum; }   // contains everything that the light reaches

    std::optional<int> getParamI(int param) const override;
    bool setParamI(int param, int value) override;
    float* findParamF(int param, int compIdx) override;
    std::string* findParamStr(int param) override;

private:
    void onParamFSet(int param, int compIdx) override;
    void onPostUpdate() override;

    LightNodeTpl _settings;
    Frustum _frustum;
};

}
