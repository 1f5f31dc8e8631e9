#include "engine/3d/scene/LightNode.h"

#include "engine/3d/core/XMLDoc.h"
#include "engine/3d/resource/ResourceManager.h"

namespace H3D {

std::optional<LightNodeTpl> LightNodeTpl::parse(const XMLNode& element)
{
    if (!element.has({"lightingContext", "shadowContext"})) return {};
    LightNodeTpl light{nullptr, element.text("lightingContext"), element.text("shadowContext")};
    if (element.has({"material"})) light.material = Modules::resMan().add<MaterialResource>(element.text("material"));
    light.shadowMapCount = element.integer("shadowMapCount");
    element.readNumbers({{"radius", light.radius}, {"fov", light.fov}, {"col_R", light.color.x},
        {"col_G", light.color.y}, {"col_B", light.color.z}, {"colMult", light.colorMultiplier},
        {"shadowSplitLambda", light.shadowSplitLambda}, {"shadowMapBias", light.shadowMapBias}});
    return light;
}

std::optional<int> LightNode::getParamI(int param) const
{
    if (param == MatResI) return handleOf(_settings.material);
    if (param == ShadowMapCountI) return _settings.shadowMapCount;
    return {};
}

bool LightNode::setParamI(int param, int value)
{
    if (param == MatResI) {
        if (!Modules::resMan().resolve(value)) _settings.material = nullptr;
        else assignResource(_settings.material, value, "Invalid handle in h3dSetNodeParamI for H3DLight::MatResI");
    }
    if (param == ShadowMapCountI) {
        if (value >= 0 && value <= 4) _settings.shadowMapCount = value;
        else Modules::setError("Invalid value in h3dSetNodeParamI for H3DLight::ShadowMapCountI");
    }
    return param == MatResI || param == ShadowMapCountI;
}

float* LightNode::findParamF(int param, int compIdx)
{
    switch (param) {
    case RadiusF: return &_settings.radius;
    case FovF: return &_settings.fov;
    case ColorF3: return component(_settings.color, compIdx);
    case ColorMultiplierF: return &_settings.colorMultiplier;
    case ShadowSplitLambdaF: return &_settings.shadowSplitLambda;
    case ShadowMapBiasF: return &_settings.shadowMapBias;
    default: return nullptr;
    }
}

std::string* LightNode::findParamStr(int param)
{
    if (param == LightingContextStr) return &_settings.lightingContext;
    if (param == ShadowContextStr) return &_settings.shadowContext;
    return SceneNode::findParamStr(param);
}

void LightNode::onParamFSet(int param, int)
{
    if (param == RadiusF || param == FovF) markDirty();
}

void LightNode::onPostUpdate()
{
    const float radius = _settings.radius;
    if (isSpot()) _frustum.buildViewFrustum(getAbsTrans(), _settings.fov, 1, 0.1f, radius);
    else _frustum.buildBoxFrustum(getAbsTrans(), -radius, radius, -radius, radius, radius, -radius);
}

}
