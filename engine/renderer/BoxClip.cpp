#include "engine/renderer/BoxClip.h"

#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace cc {

namespace {

PixelBox intersect(const PixelBox& a, const PixelBox& b)
{
    return {std::max(a.left, b.left), std::max(a.bottom, b.bottom), std::min(a.right, b.right), std::min(a.top, b.top)};
}

void scissor(const PixelBox& box)
{
    glScissor(box.left, box.bottom, std::max(box.right - box.left, 0), std::max(box.top - box.bottom, 0));
}

struct Scissor {
    bool enabled = glIsEnabled(GL_SCISSOR_TEST);
    PixelBox box = [] {
        GLint box[4];
        glGetIntegerv(GL_SCISSOR_BOX, box);
        return PixelBox{box[0], box[1], box[0] + box[2], box[1] + box[3]};
    }();
};
std::vector<Scissor> outerScissors;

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

}

PixelBox boxOnScreen(const Mat4& transform, const Size& size)
{
    const Mat4 toScreen = View::matrices.top(MATRIX_STACK_PROJECTION) * transform;
    GLint view[4];
    glGetIntegerv(GL_VIEWPORT, view);
    const auto pixel = [&](float x, float y) {
        Vec4 corner{x, y, 0, 1};
        toScreen.transformVector(&corner);
        const auto onAxis = [&](float position, GLint start, GLint length) {
            return GLint(std::lround(std::clamp(position / corner.w, -1e3f, 1e3f) * length / 2 + length / 2.0f)) +
                   start;
        };
        return std::pair(onAxis(corner.x, view[0], view[2]), onAxis(corner.y, view[1], view[3]));
    };
    const auto [x1, y1] = pixel(0, 0);
    const auto [x2, y2] = pixel(size.width, size.height);
    return {std::min(x1, x2), std::min(y1, y2), std::max(x1, x2), std::max(y1, y2)};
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
        const Scissor& outer = outerScissors.emplace_back();
        const PixelBox box = boxOnScreen(transform, size);
        glEnable(GL_SCISSOR_TEST);
        scissor(outer.enabled ? intersect(box, outer.box) : box);
    };
    const auto end = [] {
        const Scissor& outer = outerScissors.back();
        if (!outer.enabled) glDisable(GL_SCISSOR_TEST);
        scissor(outer.box);
        outerScissors.pop_back();
    };
    renderer->pushGroup({.globalOrder = globalZOrder, .begin = begin, .end = end});
}

BoxClip::~BoxClip()
{
    if (!_stencil) _renderer->popGroup();
}

}
