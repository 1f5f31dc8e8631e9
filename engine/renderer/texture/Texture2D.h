#pragma once

#include "engine/base/Ref.h"
#include "engine/image/PixelFormat.h"
#include "engine/math/Geometry.h"
#include "engine/renderer/BlendFunc.h"

#include <array>
#include <span>
#include <string>

namespace cc {

class GLProgram;
class Image;
struct FontDefinition;
enum class TextHAlignment;
enum class TextVAlignment;

/// How much of an image's border in a texture is left out, so that neighbouring images don't bleed into it.
enum class Inset : std::uint8_t {
    HALF,   // half a pixel, except at the edges of the texture
    /// A hundredth of a pixel, for textures without smoothing: half a pixel would give their pixels different widths.
    HUNDREDTH,
    /// Half a pixel, also at the edges of the texture. For textures that repeat, and for coverGaps.
    ALWAYS_HALF,
};

/// An image in the memory of the GPU.
class Texture2D : public Ref {
public:
    using PixelFormat = cc::PixelFormat;
    struct TexParams {
        GLuint minFilter, magFilter, wrapS, wrapT;
    };

    Texture2D();
    ~Texture2D() override;

    // Each returns whether OpenGL accepted the data.
    bool initWithData(std::span<const std::uint8_t> data, PixelFormat format, int pixelsWide, int pixelsHigh);
    bool initWithMipmaps(
        std::span<const std::span<const std::uint8_t>> mipmaps, PixelFormat format, int pixelsWide, int pixelsHigh);
    bool initWithPremultipliedData(std::span<const std::uint8_t> rgba, int pixelsWide, int pixelsHigh);
    bool initWithImage(Image* image, PixelFormat format = PixelFormat::NONE);   // -1: the default format
    bool initToDrawInto(PixelFormat format, int pixelsWide, int pixelsHigh);   // a render target with undefined content
    bool initWithString(const std::string& text, const std::string& fontName, float fontSize, const Size& dimensions,
        TextHAlignment hAlignment, TextVAlignment vAlignment);
    bool initWithString(const std::string& text, const FontDefinition& definition);
    bool initWithTex0Data(std::span<const std::uint8_t> data);   // the "tex" container
    bool updateWithData(std::span<const std::uint8_t> data, int x, int y, int width, int height);

    void bind() const;   // on unit 0, with its extra textures on the units after it
    void drawAtPoint(const Vec2& point);
    void drawInRect(const Rect& rect);

    void setTexParameters(const TexParams& params);
    void setAliasTexParameters() { setAntialias(false); }      // nearest-neighbour filter: hard pixels
    void setAntiAliasTexParameters() { setAntialias(true); }   // linear filter: smooth
    /// Call it for tiles that aren't rectangles, which could show gaps between each other. Without smoothing, their
    /// images are then drawn half a pixel larger, which covers the gaps.
    void coverGaps() { _coversGaps = true; }
    Inset getInset() const
    {
        if (_antialias) return _repeats ? Inset::ALWAYS_HALF : Inset::HALF;
        return _coversGaps ? Inset::ALWAYS_HALF : Inset::HUNDREDTH;
    }
    void generateMipmap();

    GLuint getName() const { return _name; }
    std::span<const GLuint> getExtraTexNames() const { return {_extraTexNames.data(), std::size_t(_extraTexNum)}; }
    int getExtraTexNum() const { return _extraTexNum; }
    bool isMultiTexture() const { return _extraTexNum > 0; }
    PixelFormat getPixelFormat() const { return _pixelFormat; }
    int getPixelsWide() const { return _pixelsWide; }
    int getPixelsHigh() const { return _pixelsHigh; }
    Size getContentSize() const;   // in points
    const Size& getContentSizeInPixels() const { return _contentSize; }
    float getMaxS() const { return _maxS; }
    void setMaxS(float maxS) { _maxS = maxS; }
    float getMaxT() const { return _maxT; }
    void setMaxT(float maxT) { _maxT = maxT; }
    GLProgram* getGLProgram() const;   // for drawAtPoint and drawInRect
    void setGLProgram(GLProgram* program);
    bool hasPremultipliedAlpha() const { return _hasPremultipliedAlpha; }
    bool isDrawnInto() const { return _isDrawnInto; }
    bool hasMipmaps() const { return _hasMipmaps; }
    const char* getStringForFormat() const;   // null for a format without a name
    int getBitsPerPixelForFormat() const { return getBitsPerPixelForFormat(_pixelFormat); }
    int getBitsPerPixelForFormat(PixelFormat format) const;
    std::string getDescription() const;

    static void setDefaultAlphaPixelFormat(PixelFormat format);
    static PixelFormat getDefaultAlphaPixelFormat();
    static void PVRImagesHavePremultipliedAlpha(bool havePremultipliedAlpha);

private:
    bool initConverted(
        std::span<const std::uint8_t> data, PixelFormat from, PixelFormat to, int pixelsWide, int pixelsHigh);
    void deleteNames();
    void describe(PixelFormat format, int pixelsWide, int pixelsHigh, const Size& contentSize);
    void setAntialias(bool antialias);

    PixelFormat _pixelFormat = PixelFormat::AUTO;
    int _pixelsWide = 0, _pixelsHigh = 0;
    GLuint _name = 0;
    std::array<GLuint, 3> _extraTexNames{};
    int _extraTexNum = 0;
    float _maxS = 0, _maxT = 0;
    Size _contentSize;
    bool _hasPremultipliedAlpha = false;
    bool _isDrawnInto = false;   // by a render texture
    bool _hasMipmaps = false;
    bool _antialias = true;
    bool _repeats = false;
    bool _coversGaps = false;
    RefPtr<GLProgram> _glProgram;   // null for the default program
};

/// The blend function for a texture with or without premultiplied alpha. Null is treated as premultiplied.
BlendFunc blendFor(const Texture2D* texture);

/// The GLProgramCache key of the program that draws the texture's pixel format. `inWorldSpace` is for quads that are in
/// world space already, as QuadCommand sends them.
const char* programNameFor(const Texture2D* texture, bool inWorldSpace);

}
