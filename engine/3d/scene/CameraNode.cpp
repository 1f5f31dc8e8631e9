#include "engine/3d/scene/CameraNode.h"

#include "engine/3d/core/XMLDoc.h"
#include "engine/3d/render/Renderer.h"
#include "engine/3d/resource/ResourceManager.h"

namespace H3D {

static Matrix4f projectionOf(const CameraNodeTpl& camera)
{
    const float l = camera.left, r = camera.right, b = camera.bottom, t = camera.top, n = camera.nearPlane,
                f = camera.farPlane;
    // clang-format off
    Matrix4f projection(2 * n / (r - l), 0,               (r + l) / (r - l),  0,
                        0,               2 * n / (t - b), (t + b) / (t - b),  0,
                        0,               0,               -(f + n) / (f - n), -2 * f * n / (f - n),
                        0,               0,               -1,                 0);
    // clang-format on
    if (camera.orthographic) Matrix4f::createOrthographicOffCenter(l, r, b, t, n, f, &projection);
    return projection;
}

std::optional<CameraNodeTpl> CameraNodeTpl::parse(const XMLNode& element)
{
    if (!element.has({"pipeline"})) return {};
    CameraNodeTpl camera{.pipeline = Modules::resMan().add<PipelineResource>(element.text("pipeline")),
        .orthographic = element.isTrue("orthographic"),
        .occlusionCulling = element.isTrue("occlusionCulling"),
        .outputTexture = Modules::resMan().find<TextureResource>(element.text("outputTex")),
        .outputBufferIndex = element.integer("outputBufferIndex")};
    element.readNumbers({{"leftPlane", camera.left}, {"rightPlane", camera.right}, {"bottomPlane", camera.bottom},
        {"topPlane", camera.top}, {"nearPlane", camera.nearPlane}, {"farPlane", camera.farPlane}});
    return camera;
}

CameraNode::CameraNode(const CameraNodeTpl& tpl) : SceneNode(NodeType::Camera), _settings(tpl)
{
    setOcclusionCulling(tpl.occlusionCulling);
}

void CameraNode::setupViewParams(float fov, float aspect, float nearPlane, float farPlane)
{
    _settings.top = nearPlane * std::tan(fov / 2 * degreesToRadians);
    _settings.bottom = -_settings.top;
    _settings.right = _settings.top * aspect;
    _settings.left = -_settings.right;
    _settings.nearPlane = nearPlane;
    _settings.farPlane = farPlane;
    markDirty();
}

void CameraNode::setOwner()
{
    if (_ownerCamera) return;
    _ownerCamera = getSerial();
    _isOwner = true;
}

void CameraNode::setPictureTransform(const Matrix4f& transform)
{
    if (std::ranges::equal(transform.m, _pictureTransform.m)) return;
    _pictureTransform = transform;
    markDirty();
}

const RenderBuffer* CameraNode::getOutput() const
{
    return _settings.outputTexture ? _settings.outputTexture->getRenderBuffer() : nullptr;
}

cc::Size CameraNode::getFramebufferSize() const
{
    const auto [x, y, width, height] = _viewport;
    return {float(x) + width, float(y) + height};
}

std::optional<int> CameraNode::getParamI(int param) const
{
    if (param >= ViewportXI && param <= ViewportHeightI) return _viewport[param - ViewportXI];
    switch (param) {
    case PipeResI: return handleOf(_settings.pipeline);
    case OutTexResI: return handleOf(_settings.outputTexture);
    case OutBufIndexI: return _settings.outputBufferIndex;
    case OrthoI: return _settings.orthographic;
    case OccCullingI: return _occSet >= 0;
    default: return {};
    }
}

bool CameraNode::setParamI(int param, int value)
{
    switch (param) {
    case PipeResI:
        assignResource(_settings.pipeline, value, "Invalid handle in h3dSetNodeParamI for H3DCamera::PipeResI");
        return true;
    case OutTexResI: setOutputTexture(value); return true;
    case OutBufIndexI: _settings.outputBufferIndex = value; return true;
    case ViewportXI:
    case ViewportYI:
    case ViewportWidthI:
    case ViewportHeightI: _viewport[param - ViewportXI] = value; return true;
    case OrthoI:
        _settings.orthographic = value == 1;
        markDirty();
        return true;
    case OccCullingI: setOcclusionCulling(value != 0); return true;
    default: return false;
    }
}

float* CameraNode::findParamF(int param, int)
{
    switch (param) {
    case LeftPlaneF: return &_settings.left;
    case RightPlaneF: return &_settings.right;
    case BottomPlaneF: return &_settings.bottom;
    case TopPlaneF: return &_settings.top;
    case NearPlaneF: return &_settings.nearPlane;
    case FarPlaneF: return &_settings.farPlane;
    default: return nullptr;
    }
}

void CameraNode::onPostUpdate()
{
    _viewMat = getAbsTrans().getInversed();
    _projMat = projectionOf(_settings);
    _frustum.buildViewFrustum(_viewMat, _pictureTransform * _projMat);
}

void CameraNode::setOutputTexture(int handle)
{
    auto* texture = Modules::resMan().resolve<TextureResource>(handle);
    const bool isFit = texture ? texture->getTextureType() == TextureType::Tex2D : !Modules::resMan().resolve(handle);
    if (isFit) _settings.outputTexture = texture;
    else Modules::setError("Invalid 2D texture resource in h3dSetNodeParamI for H3DCamera::OutTexResI");
}

void CameraNode::setOcclusionCulling(bool on)
{
    if (on && _occSet < 0) _occSet = Modules::renderer().getOcclusion().registerOccSet();
    if (!on && _occSet >= 0) Modules::renderer().getOcclusion().unregisterOccSet(std::exchange(_occSet, -1));
}

}
