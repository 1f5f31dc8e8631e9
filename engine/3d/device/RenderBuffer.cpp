#include "engine/3d/device/RenderBuffer.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/device/RenderDevice.h"

namespace H3D {

std::unique_ptr<RenderBuffer> RenderBuffer::create(const Description& description)
{
    const auto [shorter, longer] = std::minmax(description.width, description.height);
    if (shorter <= 0 || longer > Modules::device().getCaps().maxTextureSize) return nullptr;
    if (description.format != TextureFormat::RGBA8 || unsigned(description.numColBufs) > 1) return nullptr;
    if (description.samples > 0)
        Modules::log().write(
            LogMessage::Warning, "GPU does not support desired multisampling quality for render target");

    std::unique_ptr<RenderBuffer> buffer(new RenderBuffer(description));
    const cc::GL::Target outer = cc::GL::set({.framebuffer = buffer->getName()});
    const bool hasItsColor = description.numColBufs == 0 || buffer->attachColor();
    if (hasItsColor && description.hasDepth) buffer->attachDepth();
    const bool isComplete = hasItsColor && glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    cc::GL::set(outer);
    return isComplete ? std::move(buffer) : nullptr;
}

bool RenderBuffer::attachColor()
{
    _color = GPUTexture::create({.width = _description.width, .height = _description.height});
    if (!_color) return false;
    _color->clear();
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _color->getName(), 0);
    return true;
}

void RenderBuffer::attachDepth()
{
    const GLint outer = getGLInteger(GL_RENDERBUFFER_BINDING);
    glBindRenderbuffer(GL_RENDERBUFFER, _depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT16, _description.width, _description.height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _depth);
    glBindRenderbuffer(GL_RENDERBUFFER, outer);
}

}
