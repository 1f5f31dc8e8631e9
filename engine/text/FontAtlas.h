#pragma once

#include "engine/text/Font.h"

#include <memory>
#include <optional>
#include <unordered_map>

namespace cc {

/// Keeps the letters of a font that were asked for, and the pages with their pictures.
class FontAtlas {
public:
    static constexpr int CacheTextureWidth = 512;   // of a page, in both directions
    static constexpr const char* EVENT_PURGE_TEXTURES = "__cc_FontAtlasPurgeTextures";

    explicit FontAtlas(std::unique_ptr<Font> font);
    const Font& getFont() const { return *_font; }

    const Glyph* getGlyph(char32_t character);   // null when the font doesn't have it
    Texture2D* getTexture(std::size_t page);     // with all its letters; null when there is no such page

    /// Forgets the letters when they take more than one page. Who shows them has to ask for them again.
    void purgeTexturesAtlas();
    unsigned getGeneration() const { return _generation; }   // changes when letters are forgotten

private:
    void place(const GlyphPicture& picture, Glyph& glyph);
    void openPage(int width, int height);
    void upload();

    const std::unique_ptr<Font> _font;
    const std::size_t _pixelSize;
    std::unordered_map<char32_t, std::optional<Glyph>> _glyphs;
    std::vector<RefPtr<Texture2D>> _pages;
    unsigned _generation = 0;

    // The last page, when the letters are drawn here: they fill it row by row.
    std::vector<std::uint8_t> _pixels;
    int _pageWidth = 0, _pageHeight = 0;
    int _penX = 0, _penY = 0;
    int _rowHeight = 0;    // of the tallest letter in the row
    int _uploadFrom = 0;   // what is above has not changed since the last upload
    bool _changed = false;
};

}
