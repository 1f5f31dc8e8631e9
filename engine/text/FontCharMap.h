#pragma once

#include "engine/text/Font.h"

#include <memory>
#include <optional>
#include <string>

namespace cc {

/// A bitmap font whose texture is a grid of equal cells, in the order of the character codes.
class FontCharMap : public Font {
public:
    /// The texture, the size of a cell in points, and the character code of the first cell.
    struct Description {
        std::string textureFilename;
        int itemWidth, itemHeight, firstChar;
    };
    static std::optional<Description> read(const std::string& plistFile);   // empty if the file names no texture

    // These return null if the texture can't be loaded or is smaller than a cell.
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
