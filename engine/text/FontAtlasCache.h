#pragma once

#include "engine/text/FontAtlas.h"
#include "engine/text/TTFConfig.h"

#include <string>

namespace cc {

/// Labels in the same font share an atlas. It is destroyed with the last of these labels, but the last few font files
/// are kept for the next label. The functions return null if a font can't be loaded.
class FontAtlasCache {
public:
    // Draws the config's glyphs in advance.
    static std::shared_ptr<FontAtlas> getFontAtlasTTF(const TTFConfig& config);
    static std::shared_ptr<FontAtlas> getFontAtlasFNT(const std::string& fntFile, const Vec2& imageOffset);
    static std::shared_ptr<FontAtlas> getFontAtlasCharMap(const std::string& plistFile);
    static std::shared_ptr<FontAtlas> getFontAtlasCharMap(
        const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap);
    static std::shared_ptr<FontAtlas> getFontAtlasCharMap(
        Texture2D* texture, int itemWidth, int itemHeight, int startCharMap);
    static void purgeCachedData();
};

}
