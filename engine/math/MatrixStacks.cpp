#include "engine/math/MatrixStacks.h"

namespace cc {

void MatrixStacks::reset()
{
    for (auto& stack : _stacks) {
        stack.reserve(64);
        stack.assign(1, Mat4::IDENTITY);
    }
}

void MatrixStacks::setPerspective(const Size& window)
{
    const float eye = eyeDistance(window);
    const Vec2 middle(window.width / 2, window.height / 2);
    Mat4 perspective, lookAt;
    // Makes the scene fill the window at depth 0.
    const float angle = 2 * std::atan(middle.y / eye) / degreesToRadians;
    Mat4::createPerspective(angle, window.width / window.height, 10, eye + middle.y, &perspective);
    Mat4::createLookAt({middle.x, middle.y, eye}, {middle.x, middle.y, 0}, {0, 1, 0}, &lookAt);
    lookThrough(perspective * lookAt);
}

void MatrixStacks::setOrthographic(const Size& window)
{
    Mat4 projection;
    Mat4::createOrthographicOffCenter(0, window.width, 0, window.height, -1024, 1024, &projection);
    lookThrough(projection);
}

void MatrixStacks::lookThrough(const Mat4& projection)
{
    _plainView = projection;
    load(MATRIX_STACK_PROJECTION, projection);
    load(MATRIX_STACK_MODELVIEW, Mat4::IDENTITY);
}

Vec2 MatrixStacks::toScene(const Vec2& screenPoint, const Size& window) const
{
    const Mat4 toClip = toClipSpace();
    // Exact, while the general conversion adds rounding errors.
    if (toClip == _plainView) return {screenPoint.x, window.height - screenPoint.y};
    const float depth = toClip.m[14] / toClip.m[15];   // of the plane z = 0, in which scenes are
    Vec4 point(2 * screenPoint.x / window.width - 1, 1 - 2 * screenPoint.y / window.height, depth, 1);
    toClip.getInversed().transformVector(&point);
    return {point.x / point.w, point.y / point.w};
}

Vec2 MatrixStacks::toScreen(const Vec2& scenePoint, const Size& window) const
{
    Vec4 clip;
    toClipSpace().transformVector({scenePoint.x, scenePoint.y, 0, 1}, &clip);
    return {window.width * (clip.x / clip.w * 0.5f + 0.5f), window.height * (0.5f - clip.y / clip.w * 0.5f)};
}

}
