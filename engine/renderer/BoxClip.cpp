#include "engine/renderer/BoxClip.h"

#include "engine/director/Director.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace cc {

namespace {

struct Box {
    GLint left, bottom, right, top;   // in pixels of what is drawn into

    Box intersect(const Box& other) const
    {
        return {std::max(left, other.left), std::max(bottom, other.bottom), std::min(right, other.right),
            std::min(top, other.top)};
    }
    void apply() const { glScissor(left, bottom, std::max(right - left, 0), std::max(top - bottom, 0)); }
};

struct Scissor {
    bool enabled = glIsEnabled(GL_SCISSOR_TEST);
    Box box = [] {
        GLint box[4];
        glGetIntegerv(GL_SCISSOR_BOX, box);
        return Box{box[0], box[1], box[0] + box[2], box[1] + box[3]};
    }();
};
std::vector<Scissor> outerScissors;

bool isUpright(const Mat4& transform)
{
    const float* m = transform.m;
    constexpr float nothing = 1e-4f;
    return std::max({std::fabs(m[1]), std::fabs(m[4]), std::fabs(m[2]), std::fabs(m[6]), std::fabs(m[14])}) < nothing;
}

/// Where a box is seen depends on what is drawn into, which is known only now.
Box boxOnScreen(const Mat4& transform, const Size& size)
{
    const Mat4 toScreen = Director::getInstance()->getMatrix(MATRIX_STACK_PROJECTION) * transform;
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
        const Box box = boxOnScreen(transform, size);
        glEnable(GL_SCISSOR_TEST);
        (outer.enabled ? box.intersect(outer.box) : box).apply();
    };
    const auto end = [] {
        const Scissor& outer = outerScissors.back();
        if (!outer.enabled) glDisable(GL_SCISSOR_TEST);
        outer.box.apply();
        outerScissors.pop_back();
    };
    renderer->pushGroup({.globalOrder = globalZOrder, .begin = begin, .end = end});
}

BoxClip::~BoxClip()
{
    if (!_stencil) _renderer->popGroup();
}

}
