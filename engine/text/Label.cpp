#include "engine/text/Label.h"

#include "engine/base/Complaint.h"
#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/math/View.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/text/FontAtlasCache.h"
#include "engine/text/TextFont.h"
#include "platform/Platform.h"

#include <cmath>

namespace cc {

namespace {

float wholePoints(float length) { return length > 0 ? std::trunc(std::min(length, 1e6f)) : 0; }

template<class SetFont>
Label* createWithFont(const std::string& text, TextHAlignment alignment, float maxLineWidth, SetFont setFont)
{
    return cc::create<Label>([&](Label& label) {
        if (!setFont(label)) return false;
        label.setMaxLineWidth(maxLineWidth);
        label.setAlignment(alignment);
        label.setString(text);
        return true;
    });
}

}

// ---- creation

Label* Label::create() { return createWithInit<Label>(); }

Label* Label::create(const std::string& text, const std::string& fontName, float fontSize, const Size& dimensions,
    TextHAlignment hAlignment, TextVAlignment vAlignment)
{
    if (TextFont{fontName, fontSize}.isFile())
        return createWithTTF(text, fontName, fontSize, dimensions, hAlignment, vAlignment);
    return createWithSystemFont(text, fontName, fontSize, dimensions, hAlignment, vAlignment);
}

Label* Label::createWithSystemFont(const std::string& text, const std::string& fontName, float fontSize,
    const Size& dimensions, TextHAlignment hAlignment, TextVAlignment vAlignment)
{
    Label* label = create();
    label->setSystemFont(fontName, fontSize);
    label->setDimensions(dimensions.width, dimensions.height);
    label->setAlignment(hAlignment, vAlignment);
    label->setString(text);
    return label;
}

Label* Label::createWithTTF(const std::string& text, const std::string& fontFile, float fontSize,
    const Size& dimensions, TextHAlignment hAlignment, TextVAlignment vAlignment)
{
    Label* label = createWithTTF({.fontFilePath = fontFile, .fontSize = int(fontSize)}, text, hAlignment);
    if (!label) return nullptr;
    label->setVerticalAlignment(vAlignment);
    label->setDimensions(dimensions.width, dimensions.height);
    return label;
}

Label* Label::createWithTTF(
    const TTFConfig& config, const std::string& text, TextHAlignment alignment, float maxLineWidth)
{
    return createWithFont(text, alignment, maxLineWidth, [&](Label& label) { return label.setTTFConfig(config); });
}

Label* Label::createWithBMFont(const std::string& bmFontFile, const std::string& text, TextHAlignment alignment,
    float maxLineWidth, const Vec2& imageOffset)
{
    return createWithFont(
        text, alignment, maxLineWidth, [&](Label& label) { return label.setBMFontFilePath(bmFontFile, imageOffset); });
}

Label* Label::createWithCharMap(const std::string& plistFile)
{
    return cc::create<Label>([&](Label& label) { return label.setCharMap(plistFile); });
}

Label* Label::createWithCharMap(const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap)
{
    return cc::create<Label>(
        [&](Label& label) { return label.setCharMap(charMapFile, itemWidth, itemHeight, startCharMap); });
}

Label* Label::createWithCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap)
{
    return cc::create<Label>(
        [&](Label& label) { return label.setCharMap(texture, itemWidth, itemHeight, startCharMap); });
}

Label::Label()
{
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    updateShaderProgram();
}

Label::~Label() = default;

std::string Label::getDescription() const
{
    return StringUtils::format("<Label | Tag = %d, Label = '%s'>", _tag, _string.c_str());
}

void Label::copyText(const Label& model)
{
    _look = model._look;
    setColor(model.getColor());
    showFont();
    setString(model.getString());
}

// ---- the font

bool Label::setTTFConfig(const TTFConfig& config)
{
    auto atlas = FontAtlasCache::getFontAtlasTTF(config);
    if (atlas) {
        _look.ttfConfig = config;
        _look.outlineSize = std::max(config.outlineSize, 0);
        if (config.outlineSize > 0) _look.ttfConfig.distanceFieldEnabled = false;
    }
    return setFontAtlas(std::move(atlas));
}

bool Label::setBMFontFilePath(const std::string& bmFontFile, const Vec2& imageOffset)
{
    auto atlas = FontAtlasCache::getFontAtlasFNT(bmFontFile, imageOffset);
    if (atlas) _look.bmFontFile = bmFontFile;
    return setFontAtlas(std::move(atlas));
}

bool Label::setCharMap(const std::string& plistFile)
{
    return setFontAtlas(FontAtlasCache::getFontAtlasCharMap(plistFile));
}

bool Label::setCharMap(const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap)
{
    return setFontAtlas(FontAtlasCache::getFontAtlasCharMap(charMapFile, itemWidth, itemHeight, startCharMap));
}

bool Label::setCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap)
{
    return setFontAtlas(FontAtlasCache::getFontAtlasCharMap(texture, itemWidth, itemHeight, startCharMap));
}

bool Label::setFontAtlas(std::shared_ptr<FontAtlas> atlas)
{
    const bool exists = atlas != nullptr;
    if (exists) useFont(std::move(atlas));
    else reset();
    return exists;
}

/// Uses the font of an atlas, or the system font if the atlas is null.
void Label::useFont(std::shared_ptr<FontAtlas> atlas)
{
    _look.fontAtlas = std::move(atlas);
    _look.glow = false;
    if (getInk() == Font::Ink::PICTURE) _look.outlineSize = 0;
    showFont();
}

void Label::showFont()
{
    _contentDirty = true;
    setTexture(_look.fontAtlas ? _look.fontAtlas->getTexture(0) : nullptr);

    const float scaleX = getScaleX(), scaleY = getScaleY();
    const float pixels = std::max(_look.ttfConfig.fontSize, 1) * View::scale;
    _fontScale = getInk() == Font::Ink::DISTANCE_FIELD ? pixels / DistanceFieldFontSize : 1;
    setScale(scaleX, scaleY);
    updateShaderProgram();
}

/// Uses the default font, so that the text is visible although its font can't be loaded.
void Label::reset()
{
    _look.ttfConfig = {};
    _look.outlineSize = 0;
    _look.systemFontName = "Helvetica";
    _look.systemFontSize = 12;
    _look.textColor = Color4B::WHITE;
    _look.shadowEnabled = false;
    setColor(Color3B::WHITE);
    removeAllChildren();
    useFont(nullptr);
}

Font::Ink Label::getInk() const { return _look.fontAtlas ? _look.fontAtlas->getFont().getInk() : Font::Ink::SYSTEM; }

void Label::setSystemFont(const std::string& fontName, float fontSize)
{
    if (!_look.fontAtlas && fontName == _look.systemFontName && fontSize == _look.systemFontSize) return;
    const bool isPath = fontName.find('/') != fontName.npos;   // other names may be system fonts
    if (isPath && fontName != _look.systemFontName && !FileUtils::getInstance()->isFileExist(fontName))
        complain(fontName + " can't be used as a font");
    _look.systemFontName = fontName;
    _look.systemFontSize = fontSize;
    useFont(nullptr);
}

void Label::setSystemFontName(const std::string& fontName)
{
    if (fontName != _look.systemFontName) setSystemFont(fontName, _look.systemFontSize);
}

void Label::setSystemFontSize(float fontSize)
{
    if (fontSize != _look.systemFontSize) setSystemFont(_look.systemFontName, fontSize);
}

void Label::setCCBFontSize(float fontSize)
{
    if (getInk() <= Font::Ink::PICTURE) return setSystemFontSize(fontSize);
    TTFConfig config = _look.ttfConfig;
    config.fontSize = fontSize;
    setTTFConfig(config);
}

void Label::setFontDefinition(const FontDefinition& definition)
{
    const auto& [fontName, fontSize, hAlignment, vAlignment, dimensions, fillColor, shadow, stroke] = definition;
    _look.systemFontName = fontName;
    _look.systemFontSize = fontSize;
    _look.textColor = Color4B(fillColor);
    _look.effectColor = Color4B(stroke.color);
    _look.outlineSize = stroke.enabled && stroke.size > 0 ? stroke.size : 0;
    setAlignment(hAlignment, vAlignment);
    setDimensions(dimensions.width, dimensions.height);
    if (shadow.enabled) enableShadow(Color4B(Color4F(0, 0, 0, shadow.opacity)), shadow.offset, shadow.blur);
    useFont(nullptr);
}

FontDefinition Label::getFontDefinition() const
{
    FontDefinition definition;
    definition.fontName = _look.systemFontName;
    definition.fontSize = _look.systemFontSize;
    definition.horizontalAlignment = _look.hAlignment;
    definition.verticalAlignment = _look.vAlignment;
    definition.dimensions = _look.dimensions;
    definition.fillColor = Color3B(_look.textColor);
    definition.stroke = {_look.outlineSize > 0, Color3B(_look.effectColor), _look.outlineSize};
    return definition;
}

// ---- its box

void Label::setDimensions(float width, float height)
{
    const Size dimensions(wholePoints(width), wholePoints(height));
    if (dimensions == _look.dimensions) return;
    change(_look.dimensions, dimensions);
    _look.maxLineWidth = dimensions.width;
}

void Label::setMaxLineWidth(float maxLineWidth)
{
    if (_look.dimensions.width == 0) change(_look.maxLineWidth, wholePoints(maxLineWidth));
}

void Label::setLineBreakWithoutSpace(bool breakWithoutSpace) { change(_look.breakWithoutSpace, breakWithoutSpace); }

void Label::setAlignment(TextHAlignment hAlignment, TextVAlignment vAlignment)
{
    change(_look.hAlignment, hAlignment);
    change(_look.vAlignment, vAlignment);
}

void Label::setClipMarginEnabled(bool enabled) { change(_look.clipMargin, enabled); }

int Label::getCommonLineHeight() const { return _look.fontAtlas ? _look.fontAtlas->getFont().getLineHeight() : 0; }

// ---- colours and effects

void Label::setTextColor(const Color4B& color)
{
    if (color == _look.textColor) return;
    _look.textColor = color;
    _contentDirty |= getInk() == Font::Ink::SYSTEM;
    updateColor();
}

void Label::enableShadow(const Color4B& color, const Size& offset, int)
{
    _look.shadowEnabled = true;
    _look.shadowColor = color;
    _look.shadowOffset = offset * View::scale;
}

void Label::enableOutline(const Color4B& color, int outlineSize)
{
    change(_look.effectColor, color);
    if (outlineSize < 1) return;
    if (getInk() == Font::Ink::PICTURE) return log("%s: a bitmap font can't have an outline", getDescription().c_str());
    setOutlineSize(outlineSize);
}

void Label::setOutlineSize(int outlineSize)
{
    if (outlineSize == _look.outlineSize) return;
    if (getInk() == Font::Ink::SYSTEM) return change(_look.outlineSize, float(outlineSize));
    TTFConfig config = _look.ttfConfig;
    config.outlineSize = outlineSize;
    setTTFConfig(config);
}

void Label::enableGlow(const Color4B& color)
{
    if (getInk() != Font::Ink::DISTANCE_FIELD) return;
    _look.glow = true;
    _look.effectColor = color;
    updateShaderProgram();
    updateColor();   // a glow needs the text colour in a uniform, not in the vertices
}

void Label::disableEffect()
{
    _look.shadowEnabled = false;
    setOutlineSize(0);
    if (!_look.glow) return;
    _look.glow = false;
    updateShaderProgram();
    updateColor();
}

void Label::setTextSpriteShader(GLProgramState* programState) { _look.textSpriteShader = programState; }

}
