#pragma once

#include "engine/text/BMFontConfiguration.h"

namespace cc {

/// A font made of pictures, with a file that describes them.
class FontFNT : public Font {
public:
    /// Null where the description or a picture can't be read. The letters stand `imageOffset` pixels further on them.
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
