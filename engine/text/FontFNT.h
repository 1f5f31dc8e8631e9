#pragma once

#include "engine/text/BMFontConfiguration.h"

namespace cc {

/// A bitmap font that is described by a .fnt file.
class FontFNT : public Font {
public:
    /// Null if the description or a texture can't be loaded. `imageOffset` is added to the position of each letter in
    /// the texture, in pixels; y points down.
    static std::unique_ptr<FontFNT> create(const std::string& fntFile, const Vec2& imageOffset = Vec2::ZERO);
    static void purgeCachedData();

    bool getGlyph(char32_t character, Glyph& glyph, GlyphPicture& picture) override;
    int getKerning(const Glyph& first, const Glyph& second) const override;

private:
    using Font::Font;

    std::shared_ptr<const BMFontConfiguration> _configuration;
    Vec2 _imageOffset;
};

}
