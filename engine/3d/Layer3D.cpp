#include "engine/3d/Layer3D.h"

#include "engine/2d/node/Scene.h"
#include "engine/3d/H3D.h"
#include "engine/3d/H3DEngine.h"
#include "engine/3d/core/Modules.h"
#include "engine/3d/scene/CameraNode.h"
#include "engine/3d/scene/SceneManager.h"
#include "engine/director/Director.h"
#include "engine/math/View.h"
#include "engine/renderer/BoxClip.h"
#include "engine/renderer/Renderer.h"

namespace cc {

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
    _isResized = true;
    const float x = _size.width / 2, y = _size.height / 2;
    for (const auto& [plane, distance] : {std::pair{LeftPlaneF, -x}, {RightPlaneF, x}, {BottomPlaneF, -y},
             {TopPlaneF, y}, {NearPlaneF, -depth}, {FarPlaneF, depth}})
        h3dSetNodeParamF(_camera.handle, plane, 0, distance);
    for (const auto& [param, value] : {std::pair{OrthoI, 1}, {ViewportXI, 0}, {ViewportYI, 0},
             {ViewportWidthI, int(_size.width)}, {ViewportHeightI, int(_size.height)}})
        h3dSetNodeParamI(_camera.handle, param, value);
}

void Layer3D::visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated)
{
    _parentTransform = parentTransform;
    Node::visit(renderer, parentTransform, parentTransformUpdated);
}

void Layer3D::draw(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    // A 3D scene seldom ends where the window does. It mustn't cover the other scene of a transition.
    const Scene* scene = getScene();
    std::optional<BoxClip> clip;
    if (scene && scene != Director::getInstance()->getRunningScene())
        clip.emplace(renderer, _globalZOrder, scene->getNodeToWorldTransform(), _size);
    renderer->addCommand(CustomCommand{
        .globalOrder = _globalZOrder,
        .owner = this,
        .func = [this, transform, above = _parentTransform,
                    transformUpdated] { onDraw(transform, above, transformUpdated); },
    });
}

Layer3D::OwnNode Layer3D::OwnNode::of(int handle)
{
    const H3D::SceneNode* node = H3D::Modules::isRunning() ? H3D::Modules::sceneMan().resolve(handle) : nullptr;
    return {handle, node ? node->getSerial() : 0};
}

bool Layer3D::OwnNode::exists() const { return serial && of(handle).serial == serial; }

void Layer3D::onDraw(const Mat4& transform, const Mat4& parentTransform, bool transformUpdated)
{
    if (!_camera.exists()) return;
    auto& camera = static_cast<H3D::CameraNode&>(*H3D::Modules::sceneMan().resolve(_camera.handle));
    const bool hasPerspective = !camera.isOrthographic();
    camera.setPictureTransform(hasPerspective ? pictureTransform(parentTransform) : Mat4::IDENTITY);
    // Only when it has to: until then, the group stays as a script may have turned it.
    const bool isMisplaced = transformUpdated || _isResized || _hadPerspective != hasPerspective;
    if (isMisplaced && _group.exists()) placeGroup(hasPerspective ? getNodeToParentTransform() : transform);
    _isResized = false;
    _hadPerspective = hasPerspective;
    // The camera sees all of the window, also where only a part of it is drawn into a texture.
    GL::Target target = GL::getTarget();
    target.viewport = boxOnScreen(Mat4::IDENTITY, _size);
    const GL::Target outer = GL::set(target);
    h3dRender(_camera.handle);
    h3dFinalizeFrame();
    GL::set(outer);
}

void Layer3D::placeGroup(const Mat4& transform) const
{
    Vec3 scale, place;
    transform.decompose(&scale, nullptr, &place);
    if (scale.z < 0 && transform.m[10] > 0) {   // it is x or y that is flipped
        scale.z = -scale.z;
        (transform.m[0] < 0 ? scale.x : scale.y) *= -1;
    }
    h3dSetNodeTransform(
        _group.handle, place.x - _size.width / 2, place.y - _size.height / 2, 0, 0, 0, 0, scale.x, scale.y, scale.z);
}

/// From points in the window, which is where the transform moves them, to a space from -1 to 1.
Mat4 Layer3D::pictureTransform(const Mat4& transform) const
{
    const auto& m = transform.m;
    const float tall = _size.height / _size.width;
    Mat4 result;
    result.m[0] = m[0];
    result.m[1] = m[1] / tall;
    result.m[4] = m[4] * tall;
    result.m[5] = m[5];
    result.m[12] = result.m[0] + result.m[4] - 1 + 2 * m[12] / _size.width;
    result.m[13] = result.m[1] + result.m[5] - 1 + 2 * m[13] / _size.height;
    return result;
}

void Layer3D::removeNodes()
{
    for (const OwnNode& node : {_group, _camera})
        if (node.exists()) h3dRemoveNode(node.handle);
}

}
