#include "engine/text/FontAtlasCache.h"

#include "engine/base/Shared.h"
#include "engine/base/StringUtils.h"
#include "engine/math/View.h"
#include "engine/text/FontCharMap.h"
#include "engine/text/FontFNT.h"
#include "engine/text/FontFreeType.h"
#include "engine/text/Label.h"

namespace cc {

namespace {

struct Atlases : Shared<Atlases> {
    void purge() { FontAtlasCache::purgeCachedData(); }

    std::unordered_map<std::string, std::weak_ptr<FontAtlas>> byFont;   // the key contains all properties of the font
    std::vector<std::shared_ptr<FontAtlas>> lastUsed;                   // of font files only, the newest last
};

template<class CreateFont> std::shared_ptr<FontAtlas> findOrMake(std::string key, CreateFont createFont)
{
    key += StringUtils::format(" %g", View::scale);
    auto& atlases = Atlases::getInstance()->byFont;
    if (auto atlas = atlases[key].lock()) return atlas;

    std::unique_ptr<Font> font = createFont();
    std::erase_if(atlases, [](auto& entry) { return entry.second.expired(); });
    if (!font) return nullptr;
    auto atlas = std::make_shared<FontAtlas>(std::move(font));
    atlases[key] = atlas;
    return atlas;
}

void keepForAWhile(const std::shared_ptr<FontAtlas>& atlas)
{
    constexpr std::size_t maxKept = 8;
    auto& lastUsed = Atlases::getInstance()->lastUsed;
    if (!lastUsed.empty() && lastUsed.back() == atlas) return;
    std::erase(lastUsed, atlas);
    lastUsed.push_back(atlas);
    if (lastUsed.size() > maxKept) lastUsed.erase(lastUsed.begin());
}

/// The letters to draw in advance.
std::u16string namedLetters(const TTFConfig& config)
{
    std::u16string letters;
    const auto add = [&](char16_t first, char16_t last) {
        for (char16_t letter = first; letter <= last; ++letter) letters += letter;
    };
    if (config.glyphs == GlyphCollection::CUSTOM) StringUtils::decodeUTF8(config.customGlyphs, letters);
    if (config.glyphs == GlyphCollection::NEHE || config.glyphs == GlyphCollection::ASCII) add(u' ', u'~');
    if (config.glyphs == GlyphCollection::ASCII) add(u'\u00A1', u'\u00FE');
    return letters;
}

}

std::shared_ptr<FontAtlas> FontAtlasCache::getFontAtlasTTF(const TTFConfig& config)
{
    const bool distanceField = config.distanceFieldEnabled && config.outlineSize < 1;
    const int size = distanceField ? Label::DistanceFieldFontSize / View::scale : config.fontSize;
    const auto key =
        StringUtils::format("file %s %d %d %d", config.fontFilePath.c_str(), size, config.outlineSize, distanceField);
    auto atlas = findOrMake(
        key, [&] { return FontFreeType::create(config.fontFilePath, size, distanceField, config.outlineSize); });
    if (!atlas) return nullptr;
    keepForAWhile(atlas);
    LabelTextFormatter::measure(namedLetters(config), *atlas);   // draws them
    return atlas;
}

std::shared_ptr<FontAtlas> FontAtlasCache::getFontAtlasFNT(const std::string& fntFile, const Vec2& imageOffset)
{
    const auto key = StringUtils::format("pictures %s %g %g", fntFile.c_str(), imageOffset.x, imageOffset.y);
    return findOrMake(key, [&] { return FontFNT::create(fntFile, imageOffset); });
}

std::shared_ptr<FontAtlas> FontAtlasCache::getFontAtlasCharMap(const std::string& plistFile)
{
    return findOrMake("list " + plistFile, [&] { return FontCharMap::create(plistFile); });
}

std::shared_ptr<FontAtlas> FontAtlasCache::getFontAtlasCharMap(
    const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap)
{
    const auto key = StringUtils::format("map %s %d %d %d", charMapFile.c_str(), itemWidth, itemHeight, startCharMap);
    return findOrMake(key, [&] { return FontCharMap::create(charMapFile, itemWidth, itemHeight, startCharMap); });
}

std::shared_ptr<FontAtlas> FontAtlasCache::getFontAtlasCharMap(
    Texture2D* texture, int itemWidth, int itemHeight, int startCharMap)
{
    const auto key =
        StringUtils::format("texture %p %d %d %d", static_cast<void*>(texture), itemWidth, itemHeight, startCharMap);
    return findOrMake(key, [&] { return FontCharMap::create(texture, itemWidth, itemHeight, startCharMap); });
}

void FontAtlasCache::purgeCachedData()
{
    Atlases::getInstance()->lastUsed.clear();
    const auto atlases = Atlases::getInstance()->byFont;   // a copy, because listeners to the event may create labels
    for (auto& [key, atlas] : atlases)
        if (auto alive = atlas.lock()) alive->purgeTexturesAtlas();
}

}
