#include "engine/3d/device/RenderDevice.h"

#include "engine/3d/core/Modules.h"
#include "engine/renderer/Renderer.h"

#include <cstdio>

namespace H3D {

namespace {

const char* getGLText(GLenum name)
{
    const GLubyte* text = glGetString(name);
    return text ? reinterpret_cast<const char*>(text) : "";
}

bool isExtensionSupported(const std::string& name)
{
    return (getGLText(GL_EXTENSIONS) + std::string(" ")).find(name + ' ') != std::string::npos;
}

int getMajorVersion()
{
    int major = 0;
    std::sscanf(getGLText(GL_VERSION), "%*[^0-9]%d", &major);
    return major;
}

}

GLint getGLInteger(GLenum name)
{
    GLint value = 0;
    glGetIntegerv(name, &value);
    return value;
}

bool RenderDevice::init()
{
    EngineLog& log = Modules::log();
    log.write(LogMessage::Info, "Initializing GLES2 backend using OpenGL ES driver '%s' by '%s' on '%s'",
        getGLText(GL_VERSION), getGLText(GL_VENDOR), getGLText(GL_RENDERER));
    log.write(LogMessage::Info, "extensions: %s", getGLText(GL_EXTENSIONS));
    log.write(LogMessage::Info, "shading language version: %s", getGLText(GL_SHADING_LANGUAGE_VERSION));
    if (getMajorVersion() < 2) {
        log.write(LogMessage::Error, "OpenGL 2.0 not available");
        log.write(LogMessage::Error, "Failed to init renderer backend, debug info following");
        log.write(LogMessage::Info, "Supported extensions: '%s'", getGLText(GL_EXTENSIONS));
        return false;
    }
    _caps = {.maxTextureSize = getGLInteger(GL_MAX_TEXTURE_SIZE),
        .maxCubeSize = getGLInteger(GL_MAX_CUBE_MAP_TEXTURE_SIZE),
        .textureUnits = getGLInteger(GL_MAX_COMBINED_TEXTURE_IMAGE_UNITS),
        .anisotropy = isExtensionSupported("GL_EXT_texture_filter_anisotropic"),
        .occQuery = isExtensionSupported("GL_EXT_occlusion_query_boolean"),
        .npotMipmaps = isExtensionSupported("GL_OES_texture_npot")};
    if (!_caps.anisotropy) log.write(LogMessage::Warning, "Extension EXT_texture_filter_anisotropic not supported");

    const cc::Color4B skyBlue(128, 192, 255, 255);
    _default2D = GPUTexture::createFilled({.width = 4, .height = 4}, skyBlue);
    _defaultCube = GPUTexture::createFilled({.type = TextureType::TexCube, .width = 4, .height = 4}, skyBlue);
    return true;
}

const GPUTexture* RenderDevice::getDefaultTexture(TextureType type) const
{
    return type == TextureType::Tex2D ? _default2D.get() : type == TextureType::TexCube ? _defaultCube.get() : nullptr;
}

void RenderDevice::beginRendering()
{
    _outer = cc::GL::getTarget();
    cc::GL::enableVertexAttribs(0);
    state = {};
    _committedState.reset();
    _textures = {};
    _program = nullptr;
    _attributes = 0;
}

void RenderDevice::finishRendering()
{
    setRenderBuffer(nullptr);
    clear(true, false, {});   // or the 2D renderer's next nodes would be tested against the depths of this view
    cc::GL::set(_outer);
    cc::GL::enableVertexAttribs(0);
    cc::GL::allResetToCache();
}

void RenderDevice::setRenderBuffer(const RenderBuffer* buffer)
{
    if (buffer == _renderBuffer) return;
    _renderBuffer = buffer;
    if (buffer) unbindTextures();   // the buffer's own texture may be bound
    _committedState.reset();
    commitState();
}

void RenderDevice::setProgram(const GPUProgram* program)
{
    _program = program;
    if (program) program->use();
}

void RenderDevice::setTexture(int unit, const GPUTexture* texture, const SamplerState& sampler)
{
    if (unit >= _caps.textureUnits) return;   // or glActiveTexture fails, and another unit loses its texture
    const TextureSlot slot{texture, sampler};
    if (slot == _textures[unit]) return;
    _textures[unit] = slot;
    glActiveTexture(GL_TEXTURE0 + unit);
    if (!texture) {
        glBindTexture(GL_TEXTURE_2D, 0);
        glBindTexture(GL_TEXTURE_CUBE_MAP, 0);
        return;
    }
    texture->bind(sampler);
    for (auto& other : _textures)   // OpenGL ES 2 stores the sampler state in the texture, not in the unit
        if (other && other->texture == texture) other = slot;
}

void RenderDevice::setVertices(std::initializer_list<VertexLayoutAttrib> layout)
{
    _attributes = 0;
    for (const auto& [attribute, buffer, components, stride, offset] : layout) {
        buffer->bind();
        glVertexAttribPointer(
            GLuint(attribute), components, GL_FLOAT, GL_FALSE, stride, reinterpret_cast<void*>(std::intptr_t(offset)));
        _attributes |= bitOf(attribute);
    }
}

void RenderDevice::setIndices(const GPUBuffer& indices, GLenum format)
{
    indices.bind();
    _indexFormat = format;
}

void RenderDevice::clear(bool depth, bool color, const cc::Color4F& value)
{
    state.depthWrite = true;
    commitState();
    cc::GL::clear(
        {.flags = GLbitfield((depth ? GL_DEPTH_BUFFER_BIT : 0) | (color ? GL_COLOR_BUFFER_BIT : 0)), .color = value});
}

void RenderDevice::drawIndexed(unsigned firstIndex, unsigned indexCount, GLenum primitive)
{
    const std::size_t offset = std::size_t(firstIndex) * (_indexFormat == GL_UNSIGNED_SHORT ? 2 : 4);
    if (!commit()) return;
    glDrawElements(primitive, indexCount, _indexFormat, reinterpret_cast<void*>(offset));
    auto* renderer = cc::Renderer::getInstance();
    renderer->addDrawnBatches(1);
    renderer->addDrawnVertices(indexCount);
}

void RenderDevice::unbindTextures()
{
    for (int unit = 0; unit <= shadowMapUnit; ++unit) setTexture(unit, nullptr, {});
}

bool RenderDevice::commit()
{
    if (!_program || _program->getAttributes() & ~_attributes) return false;
    cc::GL::enableVertexAttribs(_program->getAttributes());
    commitState();
    return true;
}

void RenderDevice::commitState()
{
    if (state == _committedState) return;
    _committedState = state;
    constexpr cc::BlendFunc blends[] = {{GL_ONE, GL_ZERO}, {GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA}, {GL_ONE, GL_ONE},
        {GL_SRC_ALPHA, GL_ONE}, {GL_DST_COLOR, GL_ZERO}};
    constexpr GLenum depthFuncs[] = {GL_LEQUAL, GL_LESS, GL_EQUAL, GL_GREATER, GL_GEQUAL, GL_ALWAYS};

    cc::GL::blendFunc(blends[int(state.blendMode)].src, blends[int(state.blendMode)].dst);
    cc::GL::Target target = _outer;
    if (_renderBuffer) {   // clipping nodes around the layer don't apply to a separate buffer
        const auto& [width, height] =
            std::tie(_renderBuffer->getDescription().width, _renderBuffer->getDescription().height);
        target = {.framebuffer = _renderBuffer->getName(), .viewport = {0, 0, width, height}};
    }
    target.alphaToCoverage = state.alphaToCoverage;
    target.depthTest = state.depthTest;
    target.depthFunction = depthFuncs[int(state.depthFunc)];
    target.depthMask = state.depthWrite;
    target.cullsFaces = state.cullMode != CullMode::None;
    target.culledFace = state.cullMode == CullMode::Front ? GL_FRONT : GL_BACK;
    if (!state.colorWrite) target.colorMask = {};
    cc::GL::set(target);
}

}
