#include "engine/3d/device/RenderDevice.h"

#include "engine/3d/core/Modules.h"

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

void setEnabled(GLenum feature, bool enabled) { enabled ? glEnable(feature) : glDisable(feature); }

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
        .anisotropy = isExtensionSupported("GL_EXT_texture_filter_anisotropic"),
        .occQuery = isExtensionSupported("GL_EXT_occlusion_query_boolean")};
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
    _outer.framebuffer = getGLInteger(GL_FRAMEBUFFER_BINDING);
    glGetIntegerv(GL_VIEWPORT, _outer.viewport);
    _outer.scissor = glIsEnabled(GL_SCISSOR_TEST);
    _outer.depthFunc = getGLInteger(GL_DEPTH_FUNC);
    _outer.cullFace = getGLInteger(GL_CULL_FACE_MODE);
    _outer.depthTest = glIsEnabled(GL_DEPTH_TEST);
    _outer.culls = glIsEnabled(GL_CULL_FACE);
    _outer.alphaToCoverage = glIsEnabled(GL_SAMPLE_ALPHA_TO_COVERAGE);
    glGetBooleanv(GL_DEPTH_WRITEMASK, &_outer.depthWrite);
    glGetBooleanv(GL_COLOR_WRITEMASK, _outer.colorWrite);
    glGetFloatv(GL_COLOR_CLEAR_VALUE, _outer.clearColor);
    glGetFloatv(GL_DEPTH_CLEAR_VALUE, &_outer.clearDepth);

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
    clear(true, false, {});   // what the 2D renderer draws next must not be measured against depths of another view
    glDepthFunc(_outer.depthFunc);
    glCullFace(_outer.cullFace);
    setEnabled(GL_DEPTH_TEST, _outer.depthTest);
    setEnabled(GL_CULL_FACE, _outer.culls);
    setEnabled(GL_SAMPLE_ALPHA_TO_COVERAGE, _outer.alphaToCoverage);
    glDepthMask(_outer.depthWrite);
    glColorMask(_outer.colorWrite[0], _outer.colorWrite[1], _outer.colorWrite[2], _outer.colorWrite[3]);
    glClearColor(_outer.clearColor[0], _outer.clearColor[1], _outer.clearColor[2], _outer.clearColor[3]);
    glClearDepthf(_outer.clearDepth);
    cc::GL::enableVertexAttribs(0);
    cc::GL::allResetToCache();
}

void RenderDevice::setRenderBuffer(const RenderBuffer* buffer)
{
    if (buffer == std::exchange(_renderBuffer, buffer)) return;
    if (buffer) {
        unbindTextures();   // the buffer's own may be among them
        buffer->bind();
        glViewport(0, 0, buffer->getDescription().width, buffer->getDescription().height);
    } else {
        const auto& [x, y, width, height] = _outer.viewport;
        glBindFramebuffer(GL_FRAMEBUFFER, _outer.framebuffer);
        glViewport(x, y, width, height);
    }
    setEnabled(GL_SCISSOR_TEST, !buffer && _outer.scissor);
}

void RenderDevice::setProgram(const GPUProgram* program)
{
    _program = program;
    if (program) program->use();
}

void RenderDevice::setTexture(int unit, const GPUTexture* texture, const SamplerState& sampler)
{
    const TextureSlot slot{texture, sampler};
    if (slot == std::exchange(_textures[unit], slot)) return;
    glActiveTexture(GL_TEXTURE0 + unit);
    if (!texture) {
        glBindTexture(GL_TEXTURE_2D, 0);
        glBindTexture(GL_TEXTURE_CUBE_MAP, 0);
        return;
    }
    texture->bind(sampler);
    for (auto& other : _textures)   // how it is read belongs to the texture, not to the unit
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
    glClearColor(value.r, value.g, value.b, value.a);
    glClearDepthf(1);
    glClear((depth ? GL_DEPTH_BUFFER_BIT : 0) | (color ? GL_COLOR_BUFFER_BIT : 0));
}

void RenderDevice::drawIndexed(unsigned firstIndex, unsigned indexCount, GLenum primitive)
{
    const std::size_t offset = std::size_t(firstIndex) * (_indexFormat == GL_UNSIGNED_SHORT ? 2 : 4);
    if (commit()) glDrawElements(primitive, indexCount, _indexFormat, reinterpret_cast<void*>(offset));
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
    if (state == std::exchange(_committedState, state)) return;
    constexpr cc::BlendFunc blends[] = {{GL_ONE, GL_ZERO}, {GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA}, {GL_ONE, GL_ONE},
        {GL_SRC_ALPHA, GL_ONE}, {GL_DST_COLOR, GL_ZERO}};
    constexpr GLenum depthFuncs[] = {GL_LEQUAL, GL_LESS, GL_EQUAL, GL_GREATER, GL_GEQUAL, GL_ALWAYS};

    cc::GL::blendFunc(blends[int(state.blendMode)].src, blends[int(state.blendMode)].dst);
    setEnabled(GL_SAMPLE_ALPHA_TO_COVERAGE, state.alphaToCoverage);
    setEnabled(GL_DEPTH_TEST, state.depthTest);
    glDepthFunc(depthFuncs[int(state.depthFunc)]);
    glDepthMask(state.depthWrite);
    setEnabled(GL_CULL_FACE, state.cullMode != CullMode::None);
    glCullFace(state.cullMode == CullMode::Front ? GL_FRONT : GL_BACK);
    const auto writes = [&](int channel) { return state.colorWrite && _outer.colorWrite[channel]; };
    glColorMask(writes(0), writes(1), writes(2), writes(3));
}

}
