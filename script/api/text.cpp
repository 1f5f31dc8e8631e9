#include "engine/renderer/shader/GLProgramState.h"
#include "engine/text/LabelAtlas.h"
#include "engine/text/LabelBMFont.h"
#include "engine/text/LabelTTF.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using std::string;
using H = TextHAlignment;
using V = TextVAlignment;

namespace {

/// A size, or nil for the size that the text needs.
struct Dimensions : Size {};
bool take(Lua& lua, int at, Dimensions& out)
{
    return lua_isnil(lua.state, at) || take(lua, at, static_cast<Size&>(out));
}

}

const Classes text = {
    CLASS(Label, SpriteBatchNode,
        PLAIN(getString, setString, getStringLength, getStringNumLines, updateContent, getLetter, getTTFConfig,
            setTTFConfig, getBMFontFilePath, getSystemFontName, setSystemFontName, getSystemFontSize, setSystemFontSize,
            setCCBFontSize, getDimensions, setDimensions, getWidth, setWidth, getHeight, setHeight, getMaxLineWidth,
            setMaxLineWidth, setLineBreakWithoutSpace, getHorizontalAlignment, setHorizontalAlignment,
            getVerticalAlignment, setVerticalAlignment, getTextAlignment, isClipMarginEnabled, setClipMarginEnabled,
            getCommonLineHeight, getTextColor, setTextColor, enableGlow, disableEffect, setTextSpriteShader),
        {"getFontAtlas", [](Label&) -> const Object* { return nullptr; }},   // the atlas has no functions for scripts
        FN(setAlignment, with<H>, with<H, V>), FN(setBMFontFilePath, with<string, Vec2>, with<string>),
        FN(setCharMap, with<string>, with<Texture2D*, int, int, int>, with<string, int, int, int>),
        FN(enableShadow, with<>, with<Color4B>, with<Color4B, Size>, with<Color4B, Size, int>),
        FN(enableOutline, with<Color4B, int>, with<Color4B>),
        STATIC(create, with<>, with<string, string, float>, with<string, string, float, Dimensions>,
            with<string, string, float, Dimensions, H>, with<string, string, float, Dimensions, H, V>),
        STATIC(createWithTTF, with<string, string, float>, with<string, string, float, Dimensions>,
            with<string, string, float, Dimensions, H>, with<string, string, float, Dimensions, H, V>,
            with<TTFConfig, string>, with<TTFConfig, string, H>, with<TTFConfig, string, H, float>),
        STATIC(createWithSystemFont, with<string, string, float>, with<string, string, float, Size>,
            with<string, string, float, Size, H>, with<string, string, float, Size, H, V>),
        STATIC(createWithBMFont, with<string, string>, with<string, string, H>, with<string, string, H, float>,
            with<string, string, H, float, Vec2>),
        STATIC(createWithCharMap, with<string>, with<Texture2D*, int, int, int>, with<string, int, int, int>)),

    CLASS(LabelAtlas, AtlasNode, PLAIN(getString, setString, updateAtlasValues),
        FN(initWithString, with<string, string>, with<string, string, int, int, int>,
            with<string, Texture2D*, int, int, int>),
        {"_create", function([](auto&... a) { return LabelAtlas::create(a...); }, with<>, with<string, string>,
                        with<string, string, int, int, int>)}),

    CLASS(LabelBMFont, Node,
        PLAIN(getString, setString, getFntFile, setWidth, setAlignment, setLineBreakWithoutSpace, getLetter,
            isOpacityModifyRGB, setOpacityModifyRGB, getBlendFunc, setBlendFunc),
        FN(setFntFile, with<string, Vec2>, with<string>),
        FN(initWithString, with<string, string>, with<string, string, float>, with<string, string, float, H>,
            with<string, string, float, H, Vec2>),
        STATIC(create, with<>, with<string, string>, with<string, string, float>, with<string, string, float, H>,
            with<string, string, float, H, Vec2>),
        {"new", calls<made<T>>}),

    CLASS(LabelTTF, Node,
        PLAIN(getString, setString, getFontName, setFontName, getFontSize, setFontSize, getDimensions, setDimensions,
            getHorizontalAlignment, setHorizontalAlignment, getVerticalAlignment, setVerticalAlignment, setFlippedX,
            setFlippedY, getTextDefinition, setTextDefinition, initWithStringAndTextDefinition,
            createWithFontDefinition, getBlendFunc, setBlendFunc),
        FN(enableShadow, with<Size, float, float, bool>, with<Size, float, float>),
        FN(enableStroke, with<Color3B, float, bool>, with<Color3B, float>),
        FN(setFontFillColor, with<Color3B, bool>, with<Color3B>), FN(disableShadow, with<bool>, with<>),
        FN(disableStroke, with<bool>, with<>),
        FN(initWithString, with<string, string, float>, with<string, string, float, Size>,
            with<string, string, float, Size, H>, with<string, string, float, Size, H, V>),
        STATIC(create, with<>, with<string, string, float>, with<string, string, float, Size>,
            with<string, string, float, Size, H>, with<string, string, float, Size, H, V>),
        {"new", calls<made<T>>}),
};

}
