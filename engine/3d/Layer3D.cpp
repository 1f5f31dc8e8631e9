#include "engine/3d/Layer3D.h"

#include "engine/3d/H3D.h"
#include "engine/3d/H3DEngine.h"
#include "engine/3d/core/Modules.h"
#include "engine/3d/scene/CameraNode.h"
#include "engine/3d/scene/SceneManager.h"
#include "engine/math/View.h"
#include "engine/renderer/BoxClip.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/node/Scene.h"

namespace cc {

/// The transformation from `node` to `above`. The order of multiplication is that of a visit, so that the result
/// doesn't differ by a rounding error when the transition ends.
static Mat4 transformWithin(const Node& above, const Node& node)
{
    const Mat4& toParent = node.getNodeToParentTransform();
    return node.getParent() == &above ? toParent : transformWithin(above, *node.getParent()) * toParent;
}

/// The node's scene if a transition is showing it, else null.
static const Scene* sceneInTransition(Node& node)
{
    const Scene* scene = node.getScene();
    return scene == Director::getInstance()->getRunningScene() ? nullptr : scene;
}

bool Layer3D::init()
{
    if (!Node::init()) return false;
    removeNodes();
    const int pipeline = H3DEngine::getInstance()->getPipeLineResource();
    _camera = OwnNode::of(h3dAddCameraNode(H3D::SceneManager::rootHandle, "Camera", pipeline));
    _group = OwnNode::of(h3dAddGroupNode(_camera.handle, "layer"));
    resize();
    return true;
}

void Layer3D::resize()
{
    using enum H3D::CameraNode::Param;
    constexpr float depth = 10000;
    if (!_camera.exists()) return;
    _size = View::size;
    _groupTransform.reset();
    const float x = _size.width / 2, y = _size.height / 2;
    for (const auto& [plane, distance] : {std::pair{LeftPlaneF, -x}, {RightPlaneF, x}, {BottomPlaneF, -y},
             {TopPlaneF, y}, {NearPlaneF, -depth}, {FarPlaneF, depth}})
        h3dSetNodeParamF(_camera.handle, plane, 0, distance);
    for (const auto& [param, value] : {std::pair{OrthoI, 1}, {ViewportXI, 0}, {ViewportYI, 0},
             {ViewportWidthI, int(_size.width)}, {ViewportHeightI, int(_size.height)}})
        h3dSetNodeParamI(_camera.handle, param, value);
}

void Layer3D::onExit()
{
    if (sceneInTransition(*this)) _groupTransform.reset();   // the group's rotation is reset when the layer returns
    Node::onExit();
}

void Layer3D::draw(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    if (!_camera.exists()) return;
    const Scene* scene = sceneInTransition(*this);
    Mat4 groupTransform = transform, pictureTransform;
    std::optional<BoxClip> clip;
    if (scene) {
        // A transition moves the finished image as a whole. Nodes between the scene and the layer move the objects in
        // the image.
        groupTransform = transformWithin(*scene, *this);
        pictureTransform = transform * groupTransform.getInversed();
        // Objects of the 3D scene may extend beyond the window. They must not cover the other scene of the transition.
        clip.emplace(renderer, _globalZOrder, scene->getNodeToWorldTransform(), _size);
    }
    // A script may have rotated the group. Its rotation stays until the layer moves or is shown again. In a transition,
    // and in the first frame after it, only the scene has moved, not the layer.
    const bool wasInTransition = std::exchange(_isInTransition, scene != nullptr);
    if (transformUpdated && !scene && !wasInTransition) _groupTransform.reset();
    renderer->addCommand(CustomCommand{
        .globalOrder = _globalZOrder,
        .owner = this,
        .func = [this, groupTransform, pictureTransform] { onDraw(groupTransform, pictureTransform); },
    });
}

Layer3D::OwnNode Layer3D::OwnNode::of(int handle)
{
    const H3D::SceneNode* node = H3D::Modules::isRunning() ? H3D::Modules::sceneMan().resolve(handle) : nullptr;
    return {handle, node ? node->getSerial() : 0};
}

bool Layer3D::OwnNode::exists() const { return serial && of(handle).serial == serial; }

void Layer3D::onDraw(const Mat4& groupTransform, const Mat4& pictureTransform)
{
    if (!_camera.exists()) return;
    auto& eye = static_cast<H3D::CameraNode&>(*H3D::Modules::sceneMan().resolve(_camera.handle));
    eye.setPictureTransform(inWindow(pictureTransform));
    if (_groupTransform != groupTransform && _group.exists()) moveGroup(groupTransform);
    _groupTransform = groupTransform;
    h3dRender(_camera.handle);
    h3dFinalizeFrame();
}

void Layer3D::moveGroup(const Mat4& transform) const
{
    Vec3 scale, position;
    transform.decompose(&scale, nullptr, &position);
    if (scale.z < 0 && transform.m[10] > 0) {   // decompose has flipped z instead of x or y
        scale.z = -scale.z;
        if (transform.m[0] < 0) scale.x = -scale.x;
        else scale.y = -scale.y;
    }
    h3dSetNodeTransform(_group.handle, position.x - _size.width / 2, position.y - _size.height / 2, 0, 0, 0, 0, scale.x,
        scale.y, scale.z);
}

/// Converts a 2D transformation to one in clip space, where the window extends from -1 to 1.
Mat4 Layer3D::inWindow(const Mat4& transform) const
{
    Mat4 fromPoints;
    Mat4::createOrthographicOffCenter(0, _size.width, 0, _size.height, -1, 1, &fromPoints);
    Mat4 result = View::matrices.top(MATRIX_STACK_PROJECTION) * transform * fromPoints.getInversed();
    Mat4::multiply(result, 1 / result.m[15], &result);
    // Keep the depths of the 3D scene. If a transition tilts the image towards the viewer, scale them down, so that
    // nothing is cut off.
    for (const int i : {2, 6, 8, 9, 11, 14}) result.m[i] = 0;
    result.m[10] = 1 - std::abs(result.m[3]) - std::abs(result.m[7]);
    return result;
}

void Layer3D::removeNodes()
{
    for (const OwnNode& node : {_group, _camera})
        if (node.exists()) h3dRemoveNode(node.handle);
}

}
