#include "engine/scene/node/keepUntilFrameEnds.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/Configuration.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/text/FontAtlas.h"
#include "engine/text/Label.h"
#include "engine/text/SystemText.h"

#include <cmath>

namespace cc {

namespace {

void setColor(std::span<V3F_C4B_T2F_Quad> quads, const Color4B& color)
{
    for (auto& quad : quads)
        for (auto* corner : {&quad.tl, &quad.bl, &quad.tr, &quad.br}) corner->colors = color;
}

/// The quad that shows a cell of a page, with the margin around it. `corner` is the position of the cell's upper left
/// corner.
V3F_C4B_T2F_Quad makeQuad(const Texture2D& page, const Rect& cell, const Vec2& corner, float margin,
    const Color4B& color, float points = 1 / View::scale)
{
    const float u = 1.0f / page.getPixelsWide(), v = 1.0f / page.getPixelsHigh();
    const auto vertex = [&](float x, float y) {   // from that corner; y points down
        return V3F_C4B_T2F{{(corner.x + x) * points, (corner.y - y) * points, 0}, color,
            {(cell.origin.x + x) * u, (cell.origin.y + y) * v}};
    };
    const float right = cell.size.width + margin, bottom = cell.size.height + margin;
    return {vertex(-margin, -margin), vertex(-margin, bottom), vertex(right, -margin), vertex(right, bottom)};
}

std::vector<std::uint8_t> cut(const platform::Bitmap& picture, int x, int y, int width, int height)
{
    constexpr int pixelSize = 4;
    std::vector<std::uint8_t> part;
    part.reserve(std::size_t(width) * height * pixelSize);
    for (int row = y; row < y + height; ++row) {
        const auto from = picture.rgba.begin() + (std::ptrdiff_t(row) * picture.width + x) * pixelSize;
        part.insert(part.end(), from, from + width * pixelSize);
    }
    return part;
}

struct ProgramNames {
    const char *letters, *shadow;
};

/// The shadow has the shape of the letters, but not their colours.
ProgramNames programsFor(Font::Ink ink, bool glow, const Texture2D* page)
{
    using P = GLProgram;
    const auto both = [](const char* name) { return ProgramNames{name, name}; };
    switch (ink) {
    case Font::Ink::PLAIN: return both(P::SHADER_NAME_LABEL_NORMAL);
    case Font::Ink::OUTLINED: return both(P::SHADER_NAME_LABEL_OUTLINE);
    case Font::Ink::DISTANCE_FIELD:
        return both(glow ? P::SHADER_NAME_LABEL_DISTANCEFIELD_GLOW : P::SHADER_NAME_LABEL_DISTANCEFIELD_NORMAL);
    case Font::Ink::SYSTEM:
    case Font::Ink::PICTURE: break;
    }
    const char* name = programNameFor(page, false);
    // The other programs take the alpha from a separate image.
    const bool hasAlpha = name == std::string_view(P::SHADER_NAME_POSITION_TEXTURE_COLOR);
    return {name, hasAlpha ? P::SHADER_NAME_POSITION_TEXTURE_A8_COLOR : name};
}

}

// ---- the text

void Label::setString(const std::string& text)
{
    if (text == _string) return;
    const bool goesOn = text.starts_with(_string);
    for (Node* letter : _children) {
        if (goesOn && letter->getNumberOfRunningActions() > 0) continue;   // it may still be fading in
        letter->setColor(_letterColor);
        letter->setOpacity(_letterOpacity);
    }
    change(_string, text);
}

std::ptrdiff_t Label::getStringLength() const
{
    layOutIfChanged();
    return _layout.text.size();
}

int Label::getStringNumLines() const
{
    layOutIfChanged();
    return LabelTextFormatter::countLines(_layout.text);
}

bool Label::isLaidOut() const
{
    return !_contentDirty && (!_look.fontAtlas || _look.fontAtlas->getGeneration() == _atlasGeneration);
}

/// Getters describe the current text, so they have to lay it out first if it has changed.
void Label::layOutIfChanged() const
{
    if (!isLaidOut()) const_cast<Label*>(this)->updateContent();
}

void Label::updateContent()
{
    _contentDirty = false;
    for (auto& [texture, quads] : _pages) texture = nullptr, quads.clear();
    _layout.letters.clear();
    _unpainted = nullptr;
    StringUtils::decodeUTF8(_string, _layout.text);
    if (_look.fontAtlas) layOutLetters();
    else layOutSystemText();
    updateLetterColors();
    placeLetterSprites();
}

TextStyle Label::getStyleInPixels() const
{
    TextStyle style = _look.scaledBy(View::scale / _fontScale);
    if (getInk() == Font::Ink::PICTURE) style.clipMargin = false;
    return style;
}

void Label::layOutLetters()
{
    const float scale = View::scale;
    LabelTextFormatter::layOut(_layout, *_look.fontAtlas, getStyleInPixels());
    _atlasGeneration = _look.fontAtlas->getGeneration();
    setContentSize(_layout.size * (1 / scale));

    const float margin = _look.fontAtlas->getFont().getMargin();
    const Color4B color = cornerColorOf(*this);
    _quadNumbers.assign(_layout.letters.size(), 0);
    for (std::size_t i = 0; i < _layout.letters.size(); ++i) {
        const auto& [glyph, position] = _layout.letters[i];
        if (!glyph || glyph->isEmpty()) continue;
        if (std::size_t(glyph->page) >= _pages.size()) _pages.resize(glyph->page + 1);
        auto& [texture, quads] = _pages[glyph->page];
        if (quads.empty()) texture = _look.fontAtlas->getTexture(glyph->page);
        _quadNumbers[i] = quads.size();
        quads.push_back(makeQuad(*texture, glyph->cell, position, margin, color));
    }
}

void Label::layOutSystemText()
{
    _pages.clear();
    setContentSize(Size::ZERO);
    _unpaintedScale = View::scale;
    if (!_string.empty()) _unpainted = layOutText(_string, getStyleInPixels());
    if (_unpainted) setContentSize(Size(_unpainted->width(), _unpainted->height()) * (1 / _unpaintedScale));
}

/// Draws the whole text into a texture, or into several if it is larger than a texture can be.
void Label::paintSystemText()
{
    const auto text = std::exchange(_unpainted, nullptr);
    const platform::Bitmap picture = text->paint();
    const int limit = Configuration::getInstance()->getMaxTextureSize();
    const Color4B color = cornerColorOf(*this);
    for (int y = 0; y < picture.height; y += limit)
        for (int x = 0; x < picture.width; x += limit) {
            const int width = std::min(limit, picture.width - x), height = std::min(limit, picture.height - y);
            auto texture = makeRef<Texture2D>();
            if (!texture->initWithPremultipliedData(cut(picture, x, y, width, height), width, height)) continue;
            const Vec2 corner(x - picture.left, text->height() + picture.top - y);
            const Rect cell(0, 0, width, height);
            _pages.push_back({texture, {makeQuad(*texture, cell, corner, 0, color, 1 / _unpaintedScale)}});
        }
}

std::vector<Rect> Label::locate(std::u16string_view text) const
{
    const float points = 1 / View::scale;
    std::vector<Rect> boxes;
    if (_look.fontAtlas) {
        boxes = LabelTextFormatter::locate(text, *_look.fontAtlas, getStyleInPixels());
    } else {
        std::string utf8;
        StringUtils::UTF16ToUTF8(text, utf8);
        const auto characters = locateText(utf8, getStyleInPixels());
        for (const auto& [x, y, width, height] : characters) {
            boxes.emplace_back(x, y, width, height);
            if (boxes.size() < text.size() && StringUtils::isSecondOfPair(text[boxes.size()]))
                boxes.emplace_back(x + width, y, 0, height);
        }
    }
    for (auto& [origin, box] : boxes) origin = origin * points, box = box * points;

    // A label without a text has no size. Place the boxes around its anchor point, where the text will appear.
    Size size = getContentSize();
    Vec2 corner;
    if (size.height == 0 && !boxes.empty()) {
        size = {_look.dimensions.width, std::max(_look.dimensions.height, boxes.back().getMaxY())};
        corner = {-size.width * getAnchorPoint().x, -size.height * getAnchorPoint().y};
    }
    if (text.empty() && !boxes.empty()) boxes[0].origin.x = size.width * int(_look.hAlignment) / 2;
    for (auto& [origin, box] : boxes) origin = corner + Vec2(origin.x, size.height - origin.y - box.height);
    return boxes;
}

Sprite* Label::getLetter(int index)
{
    layOutIfChanged();
    if (!hasLetter(index)) return nullptr;
    auto& sprite = _letterSprites[index];
    if (sprite && sprite->getParent() == this) return sprite;
    sprite = Sprite::create();
    placeLetter(index, *sprite);
    attachLetter(sprite, index);
    return sprite;
}

void Label::attachLetter(Node* letter, int tag)
{
    letter->setColor(_letterColor);
    letter->setOpacity(_letterOpacity);
    attachChild(_children, letter, 0, tag);
}

bool Label::hasLetter(std::size_t index) const
{
    return isLaidOut() && index < _layout.letters.size() && _layout.letters[index].glyph;
}

/// Moves letter sprites to the positions of their letters, and removes the sprites of letters that no longer exist.
void Label::placeLetterSprites()
{
    Vector<Sprite*> gone;
    for (auto entry = _letterSprites.begin(); entry != _letterSprites.end();) {
        auto& [index, sprite] = *entry;
        if (hasLetter(index) && sprite->getParent() == this) {
            placeLetter(index, *sprite);
            ++entry;
        } else {
            gone.pushBack(sprite);
            entry = _letterSprites.erase(entry);
        }
    }
    if (!gone.empty()) keepUntilFrameEnds(this);
    for (Sprite* sprite : gone) removeChild(sprite);
}

void Label::placeLetter(std::size_t index, Sprite& sprite) const
{
    const auto& [glyph, position] = _layout.letters[index];
    const float points = 1 / View::scale;
    const Size& size = glyph->cell.size;
    sprite.setTexture(_look.fontAtlas->getTexture(glyph->page));
    sprite.setTextureRect({glyph->cell.origin * points, size * points});
    sprite.setPosition(Vec2(position.x + size.width / 2, position.y - size.height / 2) * points);
}

// ---- as a node

void Label::setScaleX(float scaleX) { SpriteBatchNode::setScaleX(scaleX * _fontScale); }

float Label::getScaleX() const { return SpriteBatchNode::getScaleX() / _fontScale; }

void Label::setScaleY(float scaleY) { SpriteBatchNode::setScaleY(scaleY * _fontScale); }

float Label::getScaleY() const { return SpriteBatchNode::getScaleY() / _fontScale; }

void Label::setScale(float scale) { SpriteBatchNode::setScale(scale * _fontScale); }

void Label::setScale(float scaleX, float scaleY)
{
    SpriteBatchNode::setScale(scaleX * _fontScale, scaleY * _fontScale);
}

const Vec2& Label::getAnchorPointInPoints() const
{
    layOutIfChanged();
    return SpriteBatchNode::getAnchorPointInPoints();
}

const Size& Label::getContentSize() const
{
    layOutIfChanged();
    return SpriteBatchNode::getContentSize();
}

const Mat4& Label::getNodeToParentTransform() const
{
    layOutIfChanged();   // the position of the anchor point depends on the size
    return SpriteBatchNode::getNodeToParentTransform();
}

void Label::setOpacityModifyRGB(bool modify)
{
    _look.opacityModifyRGB = modify;
    updateColor();
}

bool Label::isOpacityModifyRGB() const
{
    return _look.opacityModifyRGB.value_or(!getTexture() || getTexture()->hasPremultipliedAlpha());
}

void Label::updateDisplayedColor(const Color3B& outerColor)
{
    _outerColor = outerColor;
    SpriteBatchNode::updateDisplayedColor(outerColor);
    for (Node* letter : _children) letter->updateDisplayedColor(getColorFor(letter));
}

void Label::updateDisplayedOpacity(std::uint8_t outerOpacity)
{
    _outerOpacity = outerOpacity;
    SpriteBatchNode::updateDisplayedOpacity(outerOpacity);
    for (Node* letter : _children) letter->updateDisplayedOpacity(getOpacityFor(letter));
}

void Label::addChild(Node* child, int, int)
{
    log("%s can't take %s as a child", getDescription().c_str(), child ? child->getDescription().c_str() : "nothing");
}

void Label::updateShaderProgram()
{
    setGLProgramState(
        GLProgramState::getOrCreateWithGLProgramName(programsFor(getInk(), _look.glow, getTexture()).letters));
    _shadowProgramState = nullptr;
}

void Label::updateColor()
{
    const Color4B color = cornerColorOf(*this);
    for (auto& page : _pages) cc::setColor(page.quads, color);
    updateLetterColors();
}

/// If the label doesn't cascade its colour or opacity, its letter sprites have their own, so that a letter can fade in on
/// a transparent label. A change of the label's own colour or opacity resets them, so that a title fades as a whole.
void Label::updateLetterColors()
{
    const Color3B color = isCascadeColorEnabled() ? Color3B::WHITE : _realColor;
    const std::uint8_t opacity = isCascadeOpacityEnabled() ? 255 : _realOpacity;
    if (color != _letterColor) {
        _letterColor = color;
        for (Node* letter : _children) letter->setColor(color);
    }
    if (opacity != _letterOpacity) {
        _letterOpacity = opacity;
        for (Node* letter : _children) letter->setOpacity(opacity);
    }
}

Color3B Label::getColorFor(const Node* letter) const
{
    return isCascadeColorEnabled() ? SpriteBatchNode::getColorFor(letter) : _outerColor;
}

std::uint8_t Label::getOpacityFor(const Node* letter) const
{
    return isCascadeOpacityEnabled() ? SpriteBatchNode::getOpacityFor(letter) : _outerOpacity;
}

/// Whether the text colour is in the vertices, so that labels of different colours share a draw call. Otherwise it is a
/// uniform of the shader.
bool Label::hasColorInCorners() const
{
    return getInk() == Font::Ink::PLAIN || (getInk() == Font::Ink::DISTANCE_FIELD && !_look.glow);
}

/// The node is the label or one of its letter sprites.
Color4B Label::cornerColorOf(const Node& node) const
{
    Color4B color(node.getDisplayedColor(), node.getDisplayedOpacity());
    if (isOpacityModifyRGB()) color = premultiplied(color);
    if (!hasColorInCorners()) return color;
    const auto mix = [](int a, int b) { return std::uint8_t((a * b + 127) / 255); };
    return {mix(color.r, _look.textColor.r), mix(color.g, _look.textColor.g), mix(color.b, _look.textColor.b),
        mix(color.a, _look.textColor.a)};
}

void Label::visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated)
{
    if (!_visible) return;
    layOutIfChanged();
    parentTransform.transformVector(_look.shadowOffset.width, _look.shadowOffset.height, 0, 0, &_shadowShift);
    SpriteBatchNode::visit(renderer, parentTransform, parentTransformUpdated);
}

void Label::draw(Renderer* renderer, const Mat4& exactTransform, bool)
{
    layOutIfChanged();
    if (!isLaidOut()) return;   // a script that was called for a removed letter sprite has changed the label again
    if (!renderer->checkVisibility(exactTransform, _contentSize)) return;
    if (!_glProgramState) updateShaderProgram();   // the game has removed its own program
    if (_unpainted) paintSystemText();
    const Mat4 transform = toWholePixels(exactTransform);
    updateLetterQuads();
    if (_look.shadowEnabled) drawShadow(renderer, transform);
    std::optional<TextColors> colors;
    if (hasColorInCorners()) colors.emplace();
    else if (getInk() > Font::Ink::PICTURE) colors = {_look.textColor, _look.effectColor};
    for (auto& [texture, quads] : _pages)
        renderer->addCommand(QuadCommand{
            .globalOrder = _globalZOrder,
            .texture = texture,
            .glProgramState = _look.fontAtlas || !_look.textSpriteShader ? _glProgramState : _look.textSpriteShader,
            .blendFunc = _blendFunc,
            .quads = quads,
            .modelView = transform,
            .textColors = colors,
        });
}

/// Moves the text to whole pixels of the screen, where it is sharp. But not while it moves slowly, because it would
/// jerk from one pixel to the next.
Mat4 Label::toWholePixels(Mat4 transform)
{
    auto& m = transform.m;
    const bool isUpright = std::fabs(m[0]) == 1 && std::fabs(m[5]) == 1 && m[1] == 0 && m[4] == 0;
    if (!isUpright) return transform;

    const Vec2& anchor = getAnchorPointInPoints();
    const Vec2 position(m[12] + m[0] * anchor.x, m[13] + m[5] * anchor.y);
    const float distance = position.distance(_drawnAt);
    _drawnAt = position;
    constexpr float standing = 0.01f, jumping = 4;
    if (distance > standing && distance < jumping) return transform;

    const float scale = View::scale;
    m[12] = std::round(m[12] * scale) / scale;
    m[13] = std::round(m[13] * scale) / scale;
    return transform;
}

/// Draws each letter that has a sprite with the position, scale and colour of the sprite.
void Label::updateLetterQuads()
{
    for (auto& [index, letter] : _letterSprites) {
        const Glyph& glyph = *_layout.letters[index].glyph;
        if (glyph.isEmpty()) continue;
        const Sprite& sprite = *letter;
        auto& [texture, quads] = _pages[glyph.page];
        auto& quad = quads[_quadNumbers[index]];
        quad = {};
        if (!sprite.isVisible() || sprite.getParent() != this) continue;
        quad = makeQuad(*texture, glyph.cell, {0, glyph.cell.size.height}, _look.fontAtlas->getFont().getMargin(),
            cornerColorOf(sprite));
        for (auto* corner : {&quad.tl, &quad.bl, &quad.tr, &quad.br}) {
            auto& [x, y, z] = corner->vertices;
            if (sprite.isFlippedX()) x = sprite.getContentSize().width - x;
            if (sprite.isFlippedY()) y = sprite.getContentSize().height - y;
            sprite.getNodeToParentTransform().transformPoint(&corner->vertices);
        }
    }
}

void Label::drawShadow(Renderer* renderer, const Mat4& transform)
{
    if (!_shadowProgramState)
        _shadowProgramState =
            GLProgramState::getOrCreateWithGLProgramName(programsFor(getInk(), _look.glow, getTexture()).shadow);
    Vec3 shift = _shadowShift;
    if (!_look.fontAtlas)
        // In a system font, the shadow turns with the text.
        transform.transformVector(_look.shadowOffset.width, _look.shadowOffset.height, 0, 0, &shift);
    Mat4 shadowTransform = transform;
    shadowTransform.m[12] += shift.x;
    shadowTransform.m[13] += shift.y;
    shadowTransform.m[14] += shift.z;

    const auto colorBehind = [this](const Node& node) {
        Color4B color = _look.shadowColor;
        color.a = color.a * node.getDisplayedOpacity() / 255;
        return color;
    };
    static std::vector<V3F_C4B_T2F_Quad> shadow;   // keeps its memory for the next frame
    for (int page = 0; page < std::ssize(_pages); ++page) {
        const auto& [texture, quads] = _pages[page];
        shadow = quads;
        cc::setColor(shadow, colorBehind(*this));
        for (auto& [index, letter] : _letterSprites)
            if (const Glyph& glyph = *_layout.letters[index].glyph; glyph.page == page && !glyph.isEmpty())
                cc::setColor({&shadow[_quadNumbers[index]], 1}, colorBehind(*letter));
        renderer->addCommand(QuadCommand{
            .globalOrder = _globalZOrder,
            .texture = texture,
            .glProgramState = _shadowProgramState,
            .blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED,
            .quads = shadow,
            .modelView = shadowTransform,
            .textColors = TextColors(),
        });
    }
}

}
