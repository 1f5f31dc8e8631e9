#include "engine/text/FontAtlas.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/scene/event/EventDispatcher.h"

#include <algorithm>

namespace cc {

namespace {

/// The character to draw if the font lacks this one. Few fonts have the special spaces of French texts, or the hyphen
/// that doesn't break.
char32_t plainFormOf(char32_t character)
{
    if (character == U'\u2011') return '-';
    return character > ' ' && StringUtils::isUnicodeSpace(character) ? ' ' : character;
}

void reportMissing(char32_t character, const std::string& font)
{
    if (character < ' ' || StringUtils::isInvisible(character)) return;   // a tab needs no glyph
    std::string letter;
    StringUtils::appendCharacter(letter, character);
    log("WARNING: can't find letter definition in font file %s for letter: %s", font.c_str(), letter.c_str());
}

}

FontAtlas::FontAtlas(std::unique_ptr<Font> font)
    : _font(std::move(font)), _pixelSize(_font->getInk() == Font::Ink::OUTLINED ? 2 : 1), _pages(_font->getPages())
{
    if (_font->getInk() != Font::Ink::PICTURE) openPage(CacheTextureWidth, CacheTextureWidth);
}

const Glyph* FontAtlas::findGlyph(char32_t character)
{
    const auto [entry, isNew] = _glyphs.try_emplace(character);
    auto& glyph = entry->second;
    if (isNew) {
        GlyphPicture picture;
        if (_font->getGlyph(character, glyph.emplace(), picture) ||
            _font->getGlyph(plainFormOf(character), *glyph, picture)) {
            if (!picture.pixels.empty()) place(picture, *glyph);
        } else {
            glyph.reset();
            reportMissing(character, _font->getName());
        }
    }
    const Glyph* found = glyph ? &*glyph : nullptr;
    if (character < _asciiGlyphs.size()) _asciiGlyphs[character] = found;
    return found;
}

int FontAtlas::getKerning(const Glyph& first, const Glyph& second)
{
    // With this factor, all pairs of lower-case letters have an entry of their own in most fonts.
    auto& entry = _kernings[(first.index * 33 + second.index) % _kernings.size()];
    if (entry.first != first.index || entry.second != second.index)
        entry = {first.index, second.index, _font->getKerning(first, second)};
    return entry.pixels;
}

Texture2D* FontAtlas::getTexture(std::size_t page)
{
    upload();
    return page < _pages.size() ? _pages[page].get() : nullptr;
}

void FontAtlas::purgeTexturesAtlas()
{
    if (_font->getInk() == Font::Ink::PICTURE || _pages.size() < 2) return;
    _changed = false;   // or openPage would upload the dropped letters to a page that is gone
    _glyphs.clear();
    _asciiGlyphs = {};
    _pages.clear();
    openPage(CacheTextureWidth, CacheTextureWidth);
    ++_generation;
    EventDispatcher::getInstance()->dispatchCustomEvent(EVENT_PURGE_TEXTURES, this);
}

/// Leaves a free pixel around each letter. Without it, smooth scaling would mix neighbouring letters.
void FontAtlas::place(const GlyphPicture& picture, Glyph& glyph)
{
    if (_penX + picture.width >= _pageWidth) {
        _penX = 1;
        _penY += _rowHeight + 1;
        _rowHeight = 0;
    }
    if (_penX + picture.width >= _pageWidth || _penY + picture.height >= _pageHeight)
        openPage(std::max(picture.width + 2, CacheTextureWidth), std::max(picture.height + 2, CacheTextureWidth));

    const std::size_t rowSize = picture.width * _pixelSize;
    auto* to = &_pixels[(std::size_t(_penY) * _pageWidth + _penX) * _pixelSize];
    for (auto from = picture.pixels.begin(); from != picture.pixels.end(); from += rowSize) {
        std::copy_n(from, rowSize, to);
        to += _pageWidth * _pixelSize;
    }

    const int margin = _font->getMargin();
    glyph.page = _pages.size() - 1;
    glyph.cell = Rect(_penX + margin, _penY + margin, picture.width - 2 * margin, picture.height - 2 * margin);
    _penX += picture.width + 1;
    _rowHeight = std::max(_rowHeight, picture.height);
    _changed = true;
}

void FontAtlas::openPage(int width, int height)
{
    upload();
    _pixels.assign(width * height * _pixelSize, 0);
    _pageWidth = width;
    _pageHeight = height;
    _penX = _penY = 1;
    _rowHeight = _uploadFrom = 0;
    _pages.push_back(makeRef<Texture2D>());
    _pages.back()->initWithData(_pixels, _pixelSize == 2 ? PixelFormat::AI88 : PixelFormat::A8, width, height);
}

void FontAtlas::upload()
{
    if (!_changed) return;
    _changed = false;
    const auto changed = std::span(_pixels).subspan(_uploadFrom * _pageWidth * _pixelSize);
    _pages.back()->updateWithData(changed, 0, _uploadFrom, _pageWidth, _penY + _rowHeight - _uploadFrom);
    _uploadFrom = _penY;   // more letters may be added to this row
}

}
