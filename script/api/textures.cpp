#include "engine/image/Image.h"
#include "engine/renderer/shader/GLProgram.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/text/FontDefinition.h"
#include "script/api/api.h"
#include "script/bind/Callback.h"
#include "script/host/values.h"

namespace script {

using namespace cc;
using std::string;

namespace {

bool initWithString(Texture2D& self, const string& text, const FontDefinition& font)
{
    return self.initWithString(text, font);
}
bool initWithString(Texture2D& self, const string& text, const string& fontName, float fontSize,
    const Size& dimensions = {}, TextHAlignment hAlignment = TextHAlignment::CENTER,
    TextVAlignment vAlignment = TextVAlignment::TOP)
{
    return self.initWithString(text, fontName, fontSize, dimensions, hAlignment, vAlignment);
}

using Bytes = std::span<const std::uint8_t>;

}

const Classes textures = {
    CLASS(Texture2D, Ref,
        PLAIN(updateWithData, drawAtPoint, drawInRect, setAliasTexParameters, setAntiAliasTexParameters, generateMipmap,
            getName, getExtraTexNames, getExtraTexNum, isMultiTexture, getPixelFormat, getPixelsWide, getPixelsHigh,
            getContentSize, getContentSizeInPixels, getMaxS, setMaxS, getMaxT, setMaxT, getGLProgram, setGLProgram,
            hasPremultipliedAlpha, hasMipmaps, getStringForFormat, getDescription, setDefaultAlphaPixelFormat,
            getDefaultAlphaPixelFormat, PVRImagesHavePremultipliedAlpha),
        FN(getBitsPerPixelForFormat, with<>, with<PixelFormat>),
        FN(initWithImage, with<Image*>, with<Image*, PixelFormat>),
        {"initWithString", method<T>([](auto&... a) { return initWithString(a...); }, with<string, FontDefinition>,
                               with<string, string, float>, with<string, string, float, Size>,
                               with<string, string, float, Size, TextHAlignment>,
                               with<string, string, float, Size, TextHAlignment, TextVAlignment>)},
        // The length isn't used, because a Lua string knows its own. Mipmaps can only come from image files.
        {"initWithTex0Data", [](Texture2D& self, Bytes data, Any /*length*/) { return self.initWithTex0Data(data); }},
        {"initWithKTXData", [](Texture2D&, Bytes /*data*/, Any /*length*/) { return false; }},
        {"initWithMipmaps", [](Texture2D&, Any /*mipmaps*/, Any /*count*/, PixelFormat /*format*/, int /*width*/,
                                int /*height*/) { return false; }},
        {"setTexParameters",
            [](Texture2D& self, GLuint minFilter, GLuint magFilter, GLuint wrapS, GLuint wrapT) {
                self.setTexParameters({minFilter, magFilter, wrapS, wrapT});
            }},
        {"new", calls<made<T>>}),

    CLASS(TextureCache, Ref,
        PLAIN(getTextureForKey, reloadTexture, removeTexture, removeTextureForKey, removeAllTextures,
            removeUnusedTextures, getCachedTextureInfo, getDescription, setSimulatePlatform, waitForQuit),
        FN(addImage, with<string>, with<Image*, string>),
        {"addImageAsync",
            [](TextureCache& self, const string& path, const Callback& loaded) { self.addImageAsync(path, loaded); }},
        {"new", calls<made<T>>}),

    CLASS(Image, Ref,
        PLAIN(initWithImageFile, getWidth, getHeight, getFileType, getRenderFormat, getBitPerPixel, getNumberOfMipmaps,
            hasAlpha, isCompressed, hasPremultipliedAlpha, isPremultipliedAlpha),
        FN(saveToFile, with<string, bool>, with<string>), {"new", calls<made<T>>}),
};

}
