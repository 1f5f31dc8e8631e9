#include "engine/renderer/texture/Texture2D.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/image/Image.h"
#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/Configuration.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/shader/GLProgramCache.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace cc {

namespace {

PixelFormat defaultAlphaPixelFormat = PixelFormat::AUTO;
bool pvrHasPremultipliedAlpha = false;

using Bytes = std::span<const std::uint8_t>;

bool isGLFine(const char* function, int line = __builtin_LINE())
{
    const GLenum error = glGetError();
    if (error != GL_NO_ERROR) log("OpenGL error 0x%04X in %s %s %d", error, "Texture2D.cpp", function, line);
    return error == GL_NO_ERROR;
}

void setFilter(bool antialias, bool hasMipmaps)
{
    const GLint filter = antialias ? GL_LINEAR : GL_NEAREST;
    const GLint mipmapFilter = antialias ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMipmaps ? mipmapFilter : filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
}

bool isEnough(Bytes data, std::uint64_t size)
{
    if (data.size() < size) log("A texture needs %zu bytes, but has %zu", std::size_t(size), data.size());
    return data.size() >= size;
}

/// Creates a texture, binds it and returns its name.
GLuint addName(bool antialias, bool hasMipmaps)
{
    isGLFine("addName");   // clears older errors, which this texture didn't cause
    GLuint name = 0;
    glGenTextures(1, &name);
    GL::bindTexture2D(name);
    setFilter(antialias, hasMipmaps);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return name;
}

/// Returns the name of the new texture, or 0 on failure.
GLuint upload(std::span<const Bytes> levels, PixelFormat format, int width, int height, bool antialias)
{
    const PixelFormatInfo& info = *getPixelFormatInfo(format);
    const GLuint name = addName(antialias, levels.size() > 1);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);

    bool fine = true;
    for (GLint i = 0; fine && i < GLint(levels.size()); ++i) {
        const std::uint64_t size = getPixelDataSize(format, width, height);
        fine = isEnough(levels[i], size);
        if (fine && info.decoder)
            glCompressedTexImage2D(GL_TEXTURE_2D, i, info.format, width, height, 0, size, levels[i].data());
        else if (fine)
            glTexImage2D(GL_TEXTURE_2D, i, info.format, width, height, 0, info.format, info.type, levels[i].data());
        fine = fine && isGLFine("initWithMipmaps");
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
    }
    if (fine) return name;
    GL::deleteTexture(name);
    return 0;
}

}

Texture2D::Texture2D() = default;

Texture2D::~Texture2D() { deleteNames(); }

void Texture2D::deleteNames()
{
    for (GLuint name : getExtraTexNames()) GL::deleteTexture(name);
    _extraTexNum = 0;
    if (_name) GL::deleteTexture(std::exchange(_name, 0));
}

bool Texture2D::initWithData(Bytes data, PixelFormat format, int pixelsWide, int pixelsHigh)
{
    return initWithMipmaps({&data, 1}, format, pixelsWide, pixelsHigh);
}

bool Texture2D::initWithMipmaps(std::span<const Bytes> mipmaps, PixelFormat format, int pixelsWide, int pixelsHigh)
{
    deleteNames();
    if (!getPixelFormatInfo(format) || mipmaps.empty() || pixelsWide < 1 || pixelsHigh < 1) {
        log("No texture can have %d x %d pixels in the format %d", pixelsWide, pixelsHigh, int(format));
        return false;
    }
    // OpenGL can't draw a texture whose mipmaps end before the size of 1 x 1, so drop the mipmaps.
    if (mipmaps.size() < std::size_t(std::bit_width(unsigned(std::max(pixelsWide, pixelsHigh)))))
        mipmaps = mipmaps.first(1);
    _name = upload(mipmaps, format, pixelsWide, pixelsHigh, _antialias);
    describe(format, pixelsWide, pixelsHigh, Size(pixelsWide, pixelsHigh));
    _hasPremultipliedAlpha = false;
    _hasMipmaps = mipmaps.size() > 1;
    return _name;
}

void Texture2D::describe(PixelFormat format, int pixelsWide, int pixelsHigh, const Size& contentSize)
{
    _pixelFormat = format;
    _pixelsWide = pixelsWide;
    _pixelsHigh = pixelsHigh;
    _contentSize = contentSize;
    _maxS = _maxT = 1;
    _repeats = false;
    _glProgram = nullptr;
}

bool Texture2D::initWithPremultipliedData(Bytes rgba, int pixelsWide, int pixelsHigh)
{
    const bool fine = initConverted(rgba, PixelFormat::RGBA8888, PixelFormat::NONE, pixelsWide, pixelsHigh);
    _hasPremultipliedAlpha = true;
    return fine;
}

bool Texture2D::initWithImage(Image* image, PixelFormat format)
{
    if (!image) return false;
    const int width = image->getWidth(), height = image->getHeight();
    const int limit = Configuration::getInstance()->getMaxTextureSize();
    if (width > limit || height > limit) {
        log("An image of %d x %d pixels is too large for the GPU, whose limit is %d", width, height, limit);
        return false;
    }
    if (image->getRenderFormat() == PixelFormat::ETC1_ATLAS_ALPHA) return initWithTex0Data(image->getData());

    const PixelFormat from = image->getRenderFormat();
    const bool fine = image->getNumberOfMipmaps() > 1 ? initWithMipmaps(image->getMipmaps(), from, width, height)
                                                      : initConverted(image->getData(), from, format, width, height);

    // PKM files and older PVR files don't contain this information. For them, the game sets it.
    const bool isInFile = image->hasPremultipliedAlpha() && image->getFileType() != Image::Format::ETC;
    _hasPremultipliedAlpha = isInFile ? image->isPremultipliedAlpha() : pvrHasPremultipliedAlpha;
    return fine;
}

bool Texture2D::initToDrawInto(PixelFormat format, int pixelsWide, int pixelsHigh)
{
    deleteNames();
    const auto* info = getPixelFormatInfo(format);
    if (!info || info->decoder || pixelsWide < 1 || pixelsHigh < 1) return false;
    _name = addName(_antialias, false);
    glTexImage2D(GL_TEXTURE_2D, 0, info->format, pixelsWide, pixelsHigh, 0, info->format, info->type, nullptr);
    describe(format, pixelsWide, pixelsHigh, Size(pixelsWide, pixelsHigh));
    _hasPremultipliedAlpha = true;   // as blending leaves it
    _hasMipmaps = false;
    _isDrawnInto = true;
    return isGLFine("initToDrawInto");
}

/// Converts the pixels first. The format NONE means the default format. If there is no such conversion, they keep their
/// format.
bool Texture2D::initConverted(Bytes data, PixelFormat from, PixelFormat to, int pixelsWide, int pixelsHigh)
{
    std::vector<std::uint8_t> converted;
    const PixelFormat format =
        convertPixels(data, from, to == PixelFormat::NONE ? defaultAlphaPixelFormat : to, converted);
    return initWithData(converted.empty() ? data : converted, format, pixelsWide, pixelsHigh);
}

/// The container has a header of 16 bytes, the colours in ETC1, and optionally the alpha as a second image of the same
/// size.
bool Texture2D::initWithTex0Data(Bytes data)
{
    constexpr std::size_t headerSize = 16;
    deleteNames();
    const auto field = [&](int offset) {
        return data.size() < headerSize ? 0 : std::int16_t(data[offset] | data[offset + 1] << 8);
    };
    const int width = field(8), height = field(10);
    const bool hasAlpha = field(12) == 1;
    if (width < 1 || height < 1 || std::memcmp(data.data(), "tex", 4) != 0) {
        log("Data of %zu bytes are no \"tex\" texture", data.size());
        return false;
    }

    const Bytes colors = data.subspan(headerSize);
    _name = upload({&colors, 1}, PixelFormat::ETC, width, height, _antialias);
    if (_name && hasAlpha) {
        const Bytes alpha = colors.subspan(getPixelDataSize(PixelFormat::ETC, width, height));
        _extraTexNames[0] = upload({&alpha, 1}, PixelFormat::ETC, width, height, _antialias);
        _extraTexNum = 1;
    }
    describe(hasAlpha ? PixelFormat::KTXA : PixelFormat::ETC, width, height, Size(field(4), field(6)));
    _hasPremultipliedAlpha = true;
    _hasMipmaps = false;
    return _name && (!hasAlpha || _extraTexNames[0]);
}

bool Texture2D::updateWithData(Bytes data, int x, int y, int width, int height)
{
    const auto* info = getPixelFormatInfo(_pixelFormat);
    if (!_name || width < 1 || height < 1 || !isEnough(data, getPixelDataSize(_pixelFormat, width, height)))
        return false;
    GL::bindTexture2D(_name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    isGLFine("updateWithData");
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, info->format, info->type, data.data());
    return isGLFine("updateWithData");
}

void Texture2D::bind() const
{
    GL::bindTexture2D(_name);
    GLuint unit = 0;
    for (GLuint name : getExtraTexNames()) GL::bindTexture2DN(++unit, name);
}

void Texture2D::drawAtPoint(const Vec2& point) { drawInRect({point, {_pixelsWide * _maxS, _pixelsHigh * _maxT}}); }

void Texture2D::drawInRect(const Rect& rect)
{
    const auto corner = [](float x, float y, float u, float v) {
        return V3F_C4B_T2F{{x, y, 0}, Color4B::WHITE, {u, v}};
    };
    const V3F_C4B_T2F corners[]{
        corner(rect.getMinX(), rect.getMinY(), 0, _maxT),
        corner(rect.getMaxX(), rect.getMinY(), _maxS, _maxT),
        corner(rect.getMinX(), rect.getMaxY(), 0, 0),
        corner(rect.getMaxX(), rect.getMaxY(), _maxS, 0),
    };
    getGLProgram()->use();
    getGLProgram()->setUniformsForBuiltins();
    bind();
    Renderer::getInstance()->drawVertices(GL_TRIANGLE_STRIP, corners);
}

void Texture2D::setTexParameters(const TexParams& params)
{
    GL::bindTexture2D(_name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, params.minFilter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, params.magFilter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, params.wrapS);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, params.wrapT);
    _antialias = params.magFilter != GL_NEAREST;
    _repeats = params.wrapS == GL_REPEAT || params.wrapT == GL_REPEAT;
}

void Texture2D::setAntialias(bool antialias)
{
    if (_antialias == antialias) return;
    _antialias = antialias;
    if (!_name) return;
    GL::bindTexture2D(_name);
    setFilter(antialias, _hasMipmaps);
}

void Texture2D::generateMipmap()
{
    if (!_name) return;
    GL::bindTexture2D(_name);
    glGenerateMipmap(GL_TEXTURE_2D);
    _hasMipmaps = true;
}

Size Texture2D::getContentSize() const
{
    const float scale = View::scale;
    return {_contentSize.width / scale, _contentSize.height / scale};
}

GLProgram* Texture2D::getGLProgram() const
{
    if (_glProgram) return _glProgram;
    const char* name = isMultiTexture() ? programNameFor(this, false) : GLProgram::SHADER_NAME_POSITION_TEXTURE;
    return GLProgramCache::getInstance()->getGLProgram(name);
}

void Texture2D::setGLProgram(GLProgram* program) { _glProgram = program; }

const char* Texture2D::getStringForFormat() const
{
    const auto* info = getPixelFormatInfo(_pixelFormat);
    return info ? info->name : nullptr;
}

int Texture2D::getBitsPerPixelForFormat(PixelFormat format) const
{
    const auto* info = getPixelFormatInfo(format);
    return info ? info->bitsPerPixel : 0;
}

std::string Texture2D::getDescription() const
{
    return StringUtils::format("<Texture2D | Name = %u | Dimensions = %d x %d | Coordinates = (%.2f, %.2f)>", _name,
        _pixelsWide, _pixelsHigh, _maxS, _maxT);
}

void Texture2D::setDefaultAlphaPixelFormat(PixelFormat format) { defaultAlphaPixelFormat = format; }

PixelFormat Texture2D::getDefaultAlphaPixelFormat() { return defaultAlphaPixelFormat; }

void Texture2D::PVRImagesHavePremultipliedAlpha(bool havePremultipliedAlpha)
{
    pvrHasPremultipliedAlpha = havePremultipliedAlpha;
}

BlendFunc blendFor(const Texture2D* texture)
{
    return !texture || texture->hasPremultipliedAlpha() ? BlendFunc::ALPHA_PREMULTIPLIED
                                                        : BlendFunc::ALPHA_NON_PREMULTIPLIED;
}

const char* programNameFor(const Texture2D* texture, bool inWorldSpace)
{
    using P = GLProgram;
    switch (texture ? texture->getPixelFormat() : PixelFormat::NONE) {
    case PixelFormat::ETC1_ATLAS_ALPHA:
        return inWorldSpace ? P::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP_ETC1_ATLAS_ALPHA
                            : P::SHADER_NAME_POSITION_TEXTURE_COLOR_ETC1_ATLAS_ALPHA;
    case PixelFormat::KTXA:
        return inWorldSpace ? P::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP_KTXA
                            : P::SHADER_NAME_POSITION_TEXTURE_COLOR_KTXA;
    default: return inWorldSpace ? P::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP : P::SHADER_NAME_POSITION_TEXTURE_COLOR;
    }
}

}
