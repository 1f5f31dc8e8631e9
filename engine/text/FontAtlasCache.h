#pragma once

#include "engine/text/FontAtlas.h"
#include "engine/text/TTFConfig.h"

#include <string>

namespace cc {

/// Gives the same atlas to all labels in the same font. It lives as long as one of them, and those of the last few font
/// files longer: the next short text needn't read them again. Null where a font can't be had.
class FontAtlasCache {
public:
    static std::shared_ptr<FontAtlas> getFontAtlasTTF(const TTFConfig& config);   // draws the letters that it names
    static std::shared_ptr<FontAtlas> getFontAtlasFNT(const std::string& fntFile, const Vec2& imageOffset);
    static std::shared_ptr<FontAtlas> getFontAtlasCharMap(const std::string& plistFile);
    static std::shared_ptr<FontAtlas> getFontAtlasCharMap(
        const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap);
    static std::shared_ptr<FontAtlas> getFontAtlasCharMap(
        Texture2D* texture, int itemWidth, int itemHeight, int startCharMap);
    static void purgeCachedData();
};

}
