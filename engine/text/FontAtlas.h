#pragma once

#include "engine/text/Font.h"

#include <array>
#include <memory>
#include <optional>
#include <unordered_map>

namespace cc {

/// Caches the glyphs of a font, and the textures with their images, which are called pages.
class FontAtlas {
public:
    static constexpr int CacheTextureWidth = 512;   // width and height of a page in pixels
    static constexpr const char* EVENT_PURGE_TEXTURES = "__cc_FontAtlasPurgeTextures";

    explicit FontAtlas(std::unique_ptr<Font> font);
    const Font& getFont() const { return *_font; }

    const Glyph* getGlyph(char32_t character)   // null if the font doesn't have it
    {
        const Glyph* known = character < _asciiGlyphs.size() ? _asciiGlyphs[character] : nullptr;
        return known ? known : findGlyph(character);
    }
    int getKerning(const Glyph& first, const Glyph& second);
    Texture2D* getTexture(std::size_t page);   // uploads new letters; null if there is no such page

    /// Drops all glyphs if they need more than one page. Labels that show them have to lay out their text again.
    void purgeTexturesAtlas();
    unsigned getGeneration() const { return _generation; }   // changes when glyphs are dropped

private:
    struct Kerning {
        unsigned first = ~0u, second = 0;   // indices of the glyphs; no glyph has the index ~0
        int pixels = 0;
    };

    const Glyph* findGlyph(char32_t character);
    void place(const GlyphPicture& picture, Glyph& glyph);
    void openPage(int width, int height);
    void upload();

    const std::unique_ptr<Font> _font;
    const std::size_t _pixelSize;
    std::unordered_map<char32_t, std::optional<Glyph>> _glyphs;
    std::array<const Glyph*, 128> _asciiGlyphs{};   // the glyphs of ASCII characters that are in the map
    std::array<Kerning, 1024> _kernings;            // of recent pairs, because FreeType searches the table of the font
    std::vector<RefPtr<Texture2D>> _pages;
    unsigned _generation = 0;

    // The page that new letters are added to, row by row. Bitmap fonts don't need it.
    std::vector<std::uint8_t> _pixels;
    int _pageWidth = 0, _pageHeight = 0;
    int _penX = 0, _penY = 0;
    int _rowHeight = 0;    // of the tallest letter in the row
    int _uploadFrom = 0;   // the rows of pixels above this one are uploaded
    bool _changed = false;
};

}
