#include "engine/renderer/BoxClip.h"

#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/Target.h"
#include "engine/renderer/shader/GLProgramState.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace cc {

namespace {

using Box = GL::Target::Box;

Box intersection(const Box& a, const Box& b)
{
    const GLint left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
    const GLint right = std::min(a.x + a.width, b.x + b.width), top = std::min(a.y + a.height, b.y + b.height);
    return {left, bottom, std::max(right - left, 0), std::max(top - bottom, 0)};
}

bool isUpright(const Mat4& transform)
{
    const float* m = transform.m;
    constexpr float nothing = 1e-4f;
    return std::max({std::fabs(m[1]), std::fabs(m[4]), std::fabs(m[2]), std::fabs(m[6]), std::fabs(m[14])}) < nothing;
}

void drawBox(Renderer* renderer, float globalZOrder, const Mat4& transform, const Size& size)
{
    V3F_C4B_T2F_Quad quad{};
    quad.tl.vertices.y = quad.tr.vertices.y = size.height;
    quad.tr.vertices.x = quad.br.vertices.x = size.width;
    renderer->addCommand(QuadCommand{
        .globalOrder = globalZOrder,
        .glProgramState = GLProgramState::getOrCreateWithGLProgramName(GLProgram::SHADER_NAME_POSITION_COLOR_NO_MVP),
        .quads = {&quad, 1},
        .modelView = transform,
    });
}

/// The box in pixels of the viewport. The viewport is known only while drawing, because the box may be drawn into a
/// texture.
Box boxOnScreen(const Mat4& transform, const Size& size)
{
    const Mat4 toScreen = View::matrices.top(MATRIX_STACK_PROJECTION) * transform;
    const Box& view = GL::getTarget().viewport;
    const auto pixel = [&](float x, float y) {
        Vec4 corner{x, y, 0, 1};
        toScreen.transformVector(&corner);
        // As in OpenGL's fill rule, a pixel whose middle is on an edge belongs to the box only at the left and bottom.
        constexpr float middle = 0.5f + 1 / 512.0f;
        const auto onAxis = [&](float coordinate, GLint start, GLint length) {
            const float position = std::clamp(coordinate / corner.w, -1e3f, 1e3f) * length / 2 + length / 2.0f;
            return GLint(std::ceil(position - middle)) + start;
        };
        return std::pair(onAxis(corner.x, view.x, view.width), onAxis(corner.y, view.y, view.height));
    };
    const auto [x1, y1] = pixel(0, 0);
    const auto [x2, y2] = pixel(size.width, size.height);
    return {std::min(x1, x2), std::min(y1, y2), std::abs(x2 - x1), std::abs(y2 - y1)};
}

}

BoxClip::BoxClip(Renderer* renderer, float globalZOrder, const Mat4& transform, const Size& size) : _renderer(renderer)
{
    if (!isUpright(transform)) {
        _stencil.emplace(renderer, globalZOrder);
        drawBox(renderer, globalZOrder, transform, size);
        _stencil->beginContent();
        return;
    }
    const auto begin = [transform, size] {
        GL::Target target = GL::getTarget();
        const Box box = boxOnScreen(transform, size);
        target.scissor = target.scissorTest ? intersection(box, target.scissor) : box;
        target.scissorTest = true;
        GL::set(target);
    };
    renderer->pushGroup({.globalOrder = globalZOrder, .begin = begin, .clipKind = 0});
}

BoxClip::~BoxClip()
{
    if (!_stencil) _renderer->popGroup();
}

}
