#include "engine/renderer/gl/Configuration.h"

#include "engine/image/Picture.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <utility>

namespace cc {

const char* engineVersion() { return "cc 3.1.1"; }

namespace {

Configuration* sharedConfiguration = nullptr;

std::string glString(GLenum name)
{
    const auto* text = reinterpret_cast<const char*>(glGetString(name));
    return text ? text : "";   // null without a context
}

int glInteger(GLenum name)
{
    GLint value = 0;
    glGetIntegerv(name, &value);
    glGetError();   // clears the error of a driver that doesn't know the name
    return value;
}

}

Configuration* Configuration::getInstance()
{
    if (!sharedConfiguration) sharedConfiguration = new Configuration;
    return sharedConfiguration;
}

void Configuration::destroyInstance() { delete std::exchange(sharedConfiguration, nullptr); }

void Configuration::gatherGPUInfo()
{
    _valueDict["gl.vendor"] = glString(GL_VENDOR);
    _valueDict["gl.renderer"] = glString(GL_RENDERER);
    _valueDict["gl.version"] = glString(GL_VERSION);
    _glExtensions = glString(GL_EXTENSIONS);

    _valueDict["gl.max_texture_size"] = _maxTextureSize = glInteger(GL_MAX_TEXTURE_SIZE);
    _valueDict["gl.max_texture_units"] = glInteger(GL_MAX_COMBINED_TEXTURE_IMAGE_UNITS);
    _valueDict["gl.max_samples_allowed"] = glInteger(GL_MAX_SAMPLES_APPLE);

    _valueDict["gl.supports_NPOT"] = _supportsNPOT = true;   // always true in OpenGL ES 2
    static constexpr struct {
        const char *key, *extension;
        bool Configuration::*supports;
    } extensions[] = {
        {"gl.supports_ETC1", "GL_OES_compressed_ETC1_RGB8_texture", &Configuration::_supportsETC1},
        {"gl.supports_S3TC", "GL_EXT_texture_compression_s3tc", &Configuration::_supportsS3TC},
        {"gl.supports_ATITC", "GL_AMD_compressed_ATC_texture", &Configuration::_supportsATITC},
        {"gl.supports_PVRTC", "GL_IMG_texture_compression_pvrtc", &Configuration::_supportsPVRTC},
        {"gl.supports_BGRA8888", "GL_IMG_texture_format_BGRA888", &Configuration::_supportsBGRA8888},
        {"gl.supports_discard_framebuffer", "GL_EXT_discard_framebuffer", &Configuration::_supportsDiscardFramebuffer},
        {"gl.supports_vertex_array_object", "vertex_array_object", &Configuration::_supportsShareableVAO},
    };
    for (auto& [key, extension, supports] : extensions)
        _valueDict[key] = this->*supports = checkForGLExtension(extension);
    if (checkForGLExtension("GL_EXT_texture_format_BGRA8888"))   // the name that other vendors use
        _valueDict["gl.supports_BGRA8888"] = _supportsBGRA8888 = true;

    GPUFormats::current = {supportsETC(), supportsS3TC(), supportsATITC(), supportsPVRTC(), supportsBGRA8888(),
        supportsNPOT(), _supportsETC1};
}

bool Configuration::checkForGLExtension(const std::string& name) const
{
    return _glExtensions.find(name) != _glExtensions.npos;
}

Value Configuration::getValue(const std::string& key, const Value& defaultValue) const
{
    const auto found = _valueDict.find(key);
    return found == _valueDict.end() ? defaultValue : found->second;
}

std::string Configuration::getInfo() const { return Value(_valueDict).getDescription(); }

Configuration::Configuration()
    : _valueDict{
          {"cc.x.version", engineVersion()},
          {"cc.x.compiled_with_profiler", false},
          {"cc.x.compiled_with_gl_state_cache", true},
          {"cc.x.build_type", "RELEASE"},
      }
{}

}
