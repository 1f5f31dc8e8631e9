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
    unsigned index = 0;   // in the font
    int advance = 0;      // of the pen
    Vec2 offset;          // of its picture from the pen, downwards from the top of the line
    Rect cell;            // its picture on the page; empty for a space
    int page = 0;

    bool isEmpty() const { return cell.size.width <= 0 || cell.size.height <= 0; }
};

/// What a font draws of a letter, for the atlas to put on a page.
struct GlyphPicture {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;
};

/// Knows letters and how far apart they stand.
class Font {
public:
    enum class Ink {
        SYSTEM,           // the whole text as one picture, which is drawn by the system
        PICTURE,          // letters with colours of their own, on pages that are there already
        PLAIN,            // a byte a pixel: how much of it the letter covers
        OUTLINED,         // two: how much the letter covers with its outline, and how much without
        DISTANCE_FIELD,   // one: how far it is from the edge of the letter
    };
    static constexpr int largestPicture = 2046;   // in both directions: it takes a page of 2048

    virtual ~Font() = default;
    /// False when it has no such letter. One that is on no page yet comes with its picture.
    virtual bool getGlyph(char32_t character, Glyph& glyph, GlyphPicture& picture) = 0;
    /// How much further from the first one the second one stands.
    virtual int getKerning(const Glyph&, const Glyph&) const { return 0; }

    const std::string& getName() const { return _name; }   // of its file
    Ink getInk() const { return _ink; }
    float getLineHeight() const { return _lineHeight; }
    float getMargin() const { return _margin; }   // around the cells, to be shown with them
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
