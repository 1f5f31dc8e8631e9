#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Geometry.h"
#include "engine/renderer/texture/Texture2D.h"

#include <cstdint>
#include <string>
#include <vector>

namespace cc {

/// A letter of a font. All lengths are in pixels.
struct Glyph {
    unsigned index = 0;   // of the glyph in the font file
    int advance = 0;      // how far the letter moves the pen
    Vec2 offset;          // of the upper left corner, from the pen at the top of the line; y points down
    Rect cell;            // its image on the page; empty for a space
    int page = 0;

    bool isEmpty() const { return cell.size.width <= 0 || cell.size.height <= 0; }
};

/// The image of a letter, which the atlas copies to a page.
struct GlyphPicture {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;
};

/// Provides the glyphs of a font and their kerning.
class Font {
public:
    enum class Ink {
        SYSTEM,           // the platform draws the whole text as one image
        PICTURE,          // a bitmap font: letters with colours of their own, on pages that exist already
        PLAIN,            // one byte for each pixel: how much of it the letter covers
        OUTLINED,         // two bytes for each pixel: the same with the outline, and without it
        DISTANCE_FIELD,   // one byte for each pixel: its distance to the edge of the letter
    };
    // Width and height in pixels, so that a page of 2048 has a free border.
    static constexpr int largestPicture = 2046;

    virtual ~Font() = default;
    /// False if the font doesn't have the character. `picture` stays empty if the glyph is on a page already.
    virtual bool getGlyph(char32_t character, Glyph& glyph, GlyphPicture& picture) = 0;
    /// How many pixels are added between the two glyphs.
    virtual int getKerning(const Glyph&, const Glyph&) const { return 0; }

    const std::string& getName() const { return _name; }   // its file or texture, for log lines
    Ink getInk() const { return _ink; }
    float getLineHeight() const { return _lineHeight; }
    float getMargin() const { return _margin; }   // pixels around each cell that are drawn as well
    const std::vector<RefPtr<Texture2D>>& getPages() const { return _pages; }

protected:
    Font(const std::string& name, Ink ink, float margin = 0) : _name(name), _ink(ink), _margin(margin) {}

    const std::string _name;
    const Ink _ink;
    const float _margin;
    float _lineHeight = 0;
    std::vector<RefPtr<Texture2D>> _pages;
};

}
