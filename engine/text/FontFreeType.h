#pragma once

#include "engine/text/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_STROKER_H

#include <memory>
#include <string>

namespace cc {

class Data;

/// A font file, drawn by FreeType at one size.
class FontFreeType : public Font {
public:
    static constexpr int DistanceMapSpread = 3;   // pixels that a distance field adds around a letter

    /// Null if FreeType can't read the file. Sizes are in points.
    static std::unique_ptr<FontFreeType> create(
        const std::string& fontFile, int fontSize, bool distanceFieldEnabled, int outlineSize);
    static void shutdownFreeType();   // existing fonts stay valid

    bool getGlyph(char32_t character, Glyph& glyph, GlyphPicture& picture) override;
    int getKerning(const Glyph& first, const Glyph& second) const override;

private:
    template<auto done> struct Done {
        void operator()(auto* object) const { done(object); }
    };

    using Font::Font;
    bool open(const std::string& fontFile, int fontSize, int outlineSize);
    Vec2 draw(GlyphPicture& picture) const;
    Vec2 drawOutlined(GlyphPicture& picture) const;

    std::shared_ptr<FT_LibraryRec_> _library;
    std::shared_ptr<const Data> _file;
    std::unique_ptr<FT_FaceRec_, Done<FT_Done_Face>> _face;
    std::unique_ptr<FT_StrokerRec_, Done<FT_Stroker_Done>> _stroker;
    float _outlineSize = 0;
    int _ascender = 0;
};

}
