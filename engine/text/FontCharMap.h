#pragma once

#include "engine/text/Font.h"

#include <memory>
#include <optional>
#include <string>

namespace cc {

/// A font whose letters stand in a picture one after the other, in cells of one size.
class FontCharMap : public Font {
public:
    /// The picture, the cells in points, and the character of the first one.
    struct Description {
        std::string textureFilename;
        int itemWidth, itemHeight, firstChar;
    };
    static std::optional<Description> read(const std::string& plistFile);   // none where it names no picture

    // Null for a picture that can't be had or has no room for a cell.
    static std::unique_ptr<FontCharMap> create(const std::string& plistFile);
    static std::unique_ptr<FontCharMap> create(
        const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap);
    static std::unique_ptr<FontCharMap> create(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap);

    bool getGlyph(char32_t character, Glyph& glyph, GlyphPicture& picture) override;

private:
    using Font::Font;

    Size _cellSize;
    int _columns = 0, _rows = 0;
    int _startCharMap = 0;
};

}
