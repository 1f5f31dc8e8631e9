#include "engine/renderer/gl/Target.h"

#include <tuple>

namespace cc::GL {

namespace {

constexpr GLuint allPlanes = 0xFF;

Target current;
Clear clearValues;
bool isKnown = false;

/// What is known about the content of the framebuffer.
struct Content {
    GLuint cleanPlanes = 0;      // stencil planes that are 0 everywhere
    GLuint numberedPlanes = 0;   // stencil planes with values up to lastNumber
    GLuint lastNumber = 0;
    bool isDepthClean = false;   // nothing was drawn with depth since it was cleared
} content;

template<class T = GLint> T ask(GLenum name)
{
    GLint value = 0;
    glGetIntegerv(name, &value);
    return T(value);
}

Target::Box askBox(GLenum name)
{
    GLint box[4]{};
    glGetIntegerv(name, box);
    return {box[0], box[1], box[2], box[3]};
}

void askDriver()
{
    GLboolean colors[4]{};
    glGetBooleanv(GL_COLOR_WRITEMASK, colors);
    current = {
        .framebuffer = ask<GLuint>(GL_FRAMEBUFFER_BINDING),
        .viewport = askBox(GL_VIEWPORT),
        .scissor = askBox(GL_SCISSOR_BOX),
        .stencil = {ask<GLenum>(GL_STENCIL_FUNC), ask<GLuint>(GL_STENCIL_REF), ask<GLuint>(GL_STENCIL_VALUE_MASK),
            ask<GLenum>(GL_STENCIL_FAIL), ask<GLenum>(GL_STENCIL_PASS_DEPTH_FAIL),
            ask<GLenum>(GL_STENCIL_PASS_DEPTH_PASS), ask<GLuint>(GL_STENCIL_WRITEMASK)},
        .usedPlanes = current.usedPlanes,
        .depthFunction = ask<GLenum>(GL_DEPTH_FUNC),
        .culledFace = ask<GLenum>(GL_CULL_FACE_MODE),
        .scissorTest = ask<bool>(GL_SCISSOR_TEST),
        .stencilTest = ask<bool>(GL_STENCIL_TEST),
        .depthTest = ask<bool>(GL_DEPTH_TEST),
        .cullsFaces = ask<bool>(GL_CULL_FACE),
        .alphaToCoverage = ask<bool>(GL_SAMPLE_ALPHA_TO_COVERAGE),
        .depthMask = ask<bool>(GL_DEPTH_WRITEMASK),
        .colorMask = {bool(colors[0]), bool(colors[1]), bool(colors[2]), bool(colors[3])},
    };
    glGetFloatv(GL_COLOR_CLEAR_VALUE, &clearValues.color.r);
    glGetFloatv(GL_DEPTH_CLEAR_VALUE, &clearValues.depth);
    clearValues.stencil = ask(GL_STENCIL_CLEAR_VALUE);
    isKnown = true;
}

void setClearValues(const Clear& values)
{
    const auto& [r, g, b, a] = values.color;
    if (values.color != clearValues.color) glClearColor(r, g, b, a);
    if (values.depth != clearValues.depth) glClearDepthf(values.depth);
    if (values.stencil != clearValues.stencil) glClearStencil(values.stencil);
    clearValues = values;
}

void setStencil(const Target::Stencil& stencil)
{
    glStencilFunc(stencil.function, stencil.reference, stencil.valueMask);
    glStencilOp(stencil.fail, stencil.depthFail, stencil.pass);
    glStencilMask(stencil.writeMask);
}

/// Depth and stencil share one buffer, and clearing both is much faster than clearing one. So this adds the other one
/// if it is clean anyway.
void addClean(Clear& values)
{
    const bool wholeStencil = (current.stencil.writeMask & allPlanes) == allPlanes;
    if (!wholeStencil || !current.depthMask) return;
    constexpr GLbitfield both = GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
    if ((values.flags & both) == GL_DEPTH_BUFFER_BIT && content.cleanPlanes == allPlanes) values.stencil = 0;
    else if ((values.flags & both) == GL_STENCIL_BUFFER_BIT && content.isDepthClean) values.depth = 1;
    else return;
    values.flags |= both;
}

void clearPlanes(GLuint planes)
{
    Target target = current;
    target.scissorTest = false;
    target.depthMask = true;
    target.stencil.writeMask = planes;
    const Target outer = set(target);
    clear({.flags = GL_STENCIL_BUFFER_BIT});
    set(outer);
}

}

const Target& getTarget()
{
    if (!isKnown) askDriver();
    return current;
}

Target set(const Target& target)
{
    const Target outer = getTarget();
    const auto enable = [&](GLenum feature, bool Target::*member) {
        if (target.*member == outer.*member) return;
        if (target.*member) glEnable(feature);
        else glDisable(feature);
    };
    enable(GL_SCISSOR_TEST, &Target::scissorTest);
    enable(GL_STENCIL_TEST, &Target::stencilTest);
    enable(GL_DEPTH_TEST, &Target::depthTest);
    enable(GL_CULL_FACE, &Target::cullsFaces);
    enable(GL_SAMPLE_ALPHA_TO_COVERAGE, &Target::alphaToCoverage);

    const auto& [viewport, scissor, colors] = std::tie(target.viewport, target.scissor, target.colorMask);
    if (target.framebuffer != outer.framebuffer) {
        glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
        content = {};
    }
    if (viewport != outer.viewport) glViewport(viewport.x, viewport.y, viewport.width, viewport.height);
    if (scissor != outer.scissor) glScissor(scissor.x, scissor.y, scissor.width, scissor.height);
    if (target.stencil != outer.stencil) setStencil(target.stencil);
    if (target.depthFunction != outer.depthFunction) glDepthFunc(target.depthFunction);
    if (target.culledFace != outer.culledFace) glCullFace(target.culledFace);
    if (target.depthMask != outer.depthMask) glDepthMask(target.depthMask);
    if (colors != outer.colorMask) glColorMask(colors[0], colors[1], colors[2], colors[3]);
    if (target.depthTest) content.isDepthClean = false;
    current = target;
    return outer;
}

void clear(Clear values)
{
    getTarget();
    const Clear outer = clearValues;
    addClean(values);
    setClearValues(values);
    clear(values.flags);
    setClearValues(outer);
}

void clear(GLbitfield flags)
{
    const Target& target = getTarget();
    glClear(flags);
    const bool isWhole = !target.scissorTest;
    const GLuint planes = flags & GL_STENCIL_BUFFER_BIT ? target.stencil.writeMask & allPlanes : 0;
    if (clearValues.stencil != 0) {
        content.cleanPlanes &= ~planes;
        content.numberedPlanes = 0;
    } else if (isWhole) {
        content.cleanPlanes |= planes;
    }
    if (flags & GL_DEPTH_BUFFER_BIT && target.depthMask)
        content.isDepthClean = clearValues.depth == 1 && !target.depthTest && (isWhole || content.isDepthClean);
}

bool areDepthAndStencilClean() { return content.isDepthClean && content.cleanPlanes == allPlanes; }

GLuint takeStencilPlane(GLuint among)
{
    const GLuint free = among & allPlanes & ~getTarget().usedPlanes;
    if (free && !(content.cleanPlanes & free)) clearPlanes(allPlanes & ~current.usedPlanes);
    const GLuint clean = content.cleanPlanes & free, plane = clean & -clean;   // the lowest one
    content.cleanPlanes &= ~plane;
    current.usedPlanes |= plane;
    return plane;
}

GLuint takeStencilNumber(GLuint planes)
{
    const auto areClean = [planes] { return (content.cleanPlanes & planes) == planes; };
    const bool isNumberLeft = planes == content.numberedPlanes && content.lastNumber < planes;
    if (!areClean() && !isNumberLeft) clearPlanes(allPlanes & ~getTarget().usedPlanes);
    if (areClean()) content.lastNumber = 0;
    content.numberedPlanes = planes;
    content.cleanPlanes &= ~planes;
    current.usedPlanes |= planes;
    return ++content.lastNumber;
}

void forgetTarget()
{
    isKnown = false;
    content = {};
}

}
