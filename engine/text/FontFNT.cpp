#include "engine/text/FontFNT.h"

#include "engine/base/Complaint.h"
#include "engine/base/Shared.h"
#include "engine/renderer/texture/TextureCache.h"

namespace cc {

namespace {

struct Configurations : Shared<Configurations> {
    void purge() { FontFNT::purgeCachedData(); }

    std::unordered_map<std::string, std::shared_ptr<const BMFontConfiguration>> byFile;
};

std::shared_ptr<const BMFontConfiguration> findOrLoad(const std::string& fntFile)
{
    auto& known = Configurations::getInstance()->byFile[fntFile];
    if (!known) known = BMFontConfiguration::create(fntFile);
    return known;
}

}

std::unique_ptr<FontFNT> FontFNT::create(const std::string& fntFile, const Vec2& imageOffset)
{
    std::unique_ptr<FontFNT> font(new FontFNT(fntFile, Ink::PICTURE));
    font->_configuration = findOrLoad(fntFile);
    font->_imageOffset = imageOffset;
    if (!font->_configuration) {
        complain(fntFile + " can't be used as a font: it is missing, damaged, or XML instead of text or binary form");
        return nullptr;
    }
    font->_lineHeight = font->_configuration->commonHeight;
    for (auto& name : font->_configuration->atlasNames) {
        auto* page = TextureCache::getInstance()->addImage(name);
        if (!page) return nullptr;
        font->_pages.emplace_back(page);
    }
    return font;
}

void FontFNT::purgeCachedData() { Configurations::getInstance()->byFile.clear(); }

bool FontFNT::getGlyph(char32_t character, Glyph& glyph, GlyphPicture&)
{
    const auto found = _configuration->glyphs.find(character);
    if (found == _configuration->glyphs.end()) return false;
    glyph = found->second;
    glyph.cell.origin += _imageOffset;
    if (std::size_t(glyph.page) >= _pages.size()) glyph.page = 0;
    return true;
}

int FontFNT::getKerning(const Glyph& first, const Glyph& second) const
{
    const auto& kernings = _configuration->kernings;
    const auto found = kernings.find(BMFontConfiguration::kerningKey(first.index, second.index));
    return found == kernings.end() ? 0 : found->second;
}

}
