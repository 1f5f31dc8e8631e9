#pragma once

#include "engine/3d/core/Frustum.h"
#include "engine/3d/resource/PipelineResource.h"
#include "engine/3d/scene/SceneNode.h"
#include "engine/math/Geometry.h"

namespace H3D {

struct CameraNodeTpl {
    static std::optional<CameraNodeTpl> parse(const XMLNode& element);

    RefPtr<PipelineResource> pipeline;
    // A vertical field of view of 45 degrees, with an aspect ratio of 4:3.
    float left = -0.055228457f, right = 0.055228457f, bottom = -0.041421354f, top = 0.041421354f;
    float nearPlane = 0.1f, farPlane = 1000;
    bool orthographic = false, occlusionCulling = false;
    RefPtr<TextureResource> outputTexture{};   // replaces the window as target, if it has the flag TexRenderable
    int outputBufferIndex = 0;
};

/// Looks along its -z axis, and draws its view with the commands of its pipeline.
class CameraNode : public SceneNode {
public:
    enum Param {
        PipeResI = 600,
        OutTexResI,
        OutBufIndexI,
        LeftPlaneF,
        RightPlaneF,
        BottomPlaneF,
        TopPlaneF,
        NearPlaneF,
        FarPlaneF,
        ViewportXI,
        ViewportYI,
        ViewportWidthI,
        ViewportHeightI,
        OrthoI,
        OccCullingI
    };

    explicit CameraNode(const CameraNodeTpl& tpl);
    ~CameraNode() override { setOcclusionCulling(false); }

    void setupViewParams(float fov, float aspect, float nearPlane, float farPlane);

    /// An owner draws only the nodes that were added below it, so several scenes can share the engine. A camera that
    /// was added below another owner can't become one.
    void setOwner();
    bool isOwner() const { return _isOwner; }
    bool isOrthographic() const { return _settings.orthographic; }

    /// Transforms the finished image in the window, in coordinates from -1 to 1.
    void setPictureTransform(const Matrix4f& transform);
    const Matrix4f& getPictureTransform() const { return _pictureTransform; }

    const PipelineResource* getPipeline() const { return _settings.pipeline; }
    const RenderBuffer* getOutput() const;   // null for the framebuffer of the 2D renderer
    const Matrix4f& getViewMat() const { return _viewMat; }
    const Matrix4f& getProjMat() const { return _projMat; }
    const Frustum& getFrustum() const { return _frustum; }
    /// From the viewport that scripts have set. The 2D renderer decides where the camera really draws.
    cc::Size getFramebufferSize() const;
    int getOccSet() const { return _occSet; }   // -1 without occlusion culling

    std::optional<int> getParamI(int param) const override;
    bool setParamI(int param, int value) override;
    float* findParamF(int param, int compIdx) override;

private:
    void onParamFSet(int, int) override { markDirty(); }
    void onPostUpdate() override;
    void setOutputTexture(int handle);
    void setOcclusionCulling(bool on);

    CameraNodeTpl _settings;
    std::array<int, 4> _viewport{0, 0, 320, 240};
    int _occSet = -1;
    bool _isOwner = false;
    Matrix4f _viewMat, _projMat, _pictureTransform;
    Frustum _frustum;
};

}
