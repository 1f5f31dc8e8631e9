#include "engine/text/FontFreeType.h"

#include "engine/base/Caches.h"
#include "engine/base/Complaint.h"
#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/math/View.h"
#include "engine/text/DistanceMap.h"

#include FT_MULTIPLE_MASTERS_H

#include <algorithm>
#include <span>

namespace cc {

namespace {

// All faces share these, and keep them alive.
std::shared_ptr<FT_LibraryRec_> sharedLibrary;
std::unordered_map<std::string, std::weak_ptr<const Data>> openFiles;

std::shared_ptr<FT_LibraryRec_> getLibrary()
{
    FT_Library library;
    if (!sharedLibrary && FT_Init_FreeType(&library) == 0) {
        sharedLibrary = {library, FT_Done_FreeType};
        caches::onEnd(FontFreeType::shutdownFreeType);
    }
    return sharedLibrary;
}

std::shared_ptr<const Data> getFile(const std::string& name)
{
    if (auto file = openFiles[name].lock()) return file;
    std::erase_if(openFiles, [](auto& entry) { return entry.second.expired(); });
    auto file = std::make_shared<const Data>(FileUtils::getInstance()->getDataFromFile(name));
    openFiles[name] = file;
    return file;
}

/// Sets a variable font to its regular weight. The default of many such fonts is their thinnest weight.
void useRegularWeight(FT_Library library, FT_Face face)
{
    FT_MM_Var* variations;
    if (FT_Get_MM_Var(face, &variations)) return;   // the font isn't variable
    std::vector<FT_Fixed> values;
    bool isRegular = true;
    for (const FT_Var_Axis& axis : std::span(variations->axis, variations->num_axis)) {
        const bool isWeight = axis.tag == FT_MAKE_TAG('w', 'g', 'h', 't');
        values.push_back(isWeight ? std::clamp<FT_Fixed>(400 << 16, axis.minimum, axis.maximum) : axis.def);
        isRegular &= values.back() == axis.def;
    }
    // FreeType rounds letters differently after this call, even if it sets the default values.
    if (!isRegular) FT_Set_Var_Design_Coordinates(face, values.size(), values.data());
    FT_Done_MM_Var(library, variations);
}

/// Copies a bitmap into one channel of an image, as far as it fits. Each channel of a pixel is a byte.
void copy(const FT_Bitmap& bitmap, int left, int top, GlyphPicture& picture, int channels = 1, int channel = 0)
{
    const int firstX = std::max(0, -left), lastX = std::min(int(bitmap.width), picture.width - left);
    const int firstY = std::max(0, -top), lastY = std::min(int(bitmap.rows), picture.height - top);
    for (int y = firstY; y < lastY; ++y) {
        auto* to = &picture.pixels[((top + y) * picture.width + left + firstX) * channels + channel];
        for (int x = firstX; x < lastX; ++x, to += channels) *to = bitmap.buffer[y * bitmap.pitch + x];
    }
}

void resize(GlyphPicture& picture, int width, int height, int channels = 1)
{
    picture.width = width;
    picture.height = height;
    picture.pixels.resize(width * height * channels);
}

}

std::unique_ptr<FontFreeType> FontFreeType::create(
    const std::string& fontFile, int fontSize, bool distanceFieldEnabled, int outlineSize)
{
    const Ink ink = distanceFieldEnabled ? Ink::DISTANCE_FIELD : outlineSize > 0 ? Ink::OUTLINED : Ink::PLAIN;
    // A letter that is not on whole pixels is blurred, so draw half a pixel more around it.
    std::unique_ptr<FontFreeType> font(
        new FontFreeType(fontFile, ink, distanceFieldEnabled ? DistanceMapSpread : 0.5f));
    if (font->open(fontFile, fontSize, outlineSize)) return font;
    complain(fontFile + " can't be used as a font");
    return nullptr;
}

void FontFreeType::shutdownFreeType() { sharedLibrary = nullptr; }

bool FontFreeType::open(const std::string& fontFile, int fontSize, int outlineSize)
{
    _library = getLibrary();
    _file = getFile(fontFile);
    const float scale = View::scale;
    const FT_F26Dot6 size = std::clamp(fontSize * scale, 1.0f, 10000.0f) * 64;
    FT_Face face;
    if (!_library || FT_New_Memory_Face(_library.get(), _file->getBytes(), _file->getSize(), 0, &face)) return false;
    _face.reset(face);
    useRegularWeight(_library.get(), face);
    if (FT_Select_Charmap(face, FT_ENCODING_UNICODE) || FT_Set_Char_Size(face, size, size, 72, 72)) return false;
    _lineHeight = std::max<FT_Pos>(face->size->metrics.height >> 6, 1);
    _ascender = face->size->metrics.ascender >> 6;
    if (_ink != Ink::OUTLINED) return true;

    FT_Stroker stroker;
    if (FT_Stroker_New(_library.get(), &stroker)) return false;
    _stroker.reset(stroker);
    _outlineSize = std::min(outlineSize * scale, float(largestPicture));
    _lineHeight += 2 * _outlineSize;
    FT_Stroker_Set(stroker, _outlineSize * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    return true;
}

bool FontFreeType::getGlyph(char32_t character, Glyph& glyph, GlyphPicture& picture)
{
    if (StringUtils::isInvisible(character)) return false;   // although some fonts have a glyph for it
    glyph.index = FT_Get_Char_Index(_face.get(), character);
    // Ignore bitmaps in the font file, because they have other formats and sizes.
    const int flags = FT_LOAD_NO_BITMAP | FT_LOAD_NO_AUTOHINT | (_ink == Ink::DISTANCE_FIELD ? FT_LOAD_NO_HINTING : 0);
    if (!glyph.index || FT_Load_Glyph(_face.get(), glyph.index, flags)) return false;

    const FT_GlyphSlot slot = _face->glyph;
    glyph.advance = (slot->metrics.horiAdvance >> 6) + 2 * _outlineSize;
    if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return false;
    FT_BBox box;
    FT_Outline_Get_CBox(&slot->outline, &box);
    const float maxSize = 64 * (largestPicture - 2 * (_outlineSize + _margin + 1));   // rounding adds up to a pixel
    if (box.xMax - box.xMin > maxSize || box.yMax - box.yMin > maxSize) return false;

    const Vec2 corner = _stroker ? drawOutlined(picture) : draw(picture);
    glyph.offset = {corner.x, _ascender - corner.y};
    return glyph.advance || !picture.pixels.empty();
}

/// Returns the upper left corner of the letter, relative to the pen on the baseline.
Vec2 FontFreeType::draw(GlyphPicture& picture) const
{
    const FT_GlyphSlot slot = _face->glyph;
    const FT_Bitmap& bitmap = slot->bitmap;
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) || !bitmap.rows) return {};
    const Vec2 corner(slot->bitmap_left, slot->bitmap_top);
    const int around = _ink == Ink::DISTANCE_FIELD ? DistanceMapSpread : 0;
    resize(picture, bitmap.width + 2 * around, bitmap.rows + 2 * around);
    copy(bitmap, around, around, picture);
    if (around) makeDistanceMap(picture);
    return corner;
}

Vec2 FontFreeType::drawOutlined(GlyphPicture& picture) const
{
    const FT_GlyphSlot slot = _face->glyph;
    FT_Glyph stroked;
    if (FT_Get_Glyph(slot, &stroked)) return {};
    const bool isDrawn = FT_Glyph_StrokeBorder(&stroked, _stroker.get(), false, true) == 0 &&
                         FT_Glyph_To_Bitmap(&stroked, FT_RENDER_MODE_NORMAL, nullptr, true) == 0 &&
                         FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) == 0;
    Vec2 corner;
    if (isDrawn) {
        const auto& outline = *reinterpret_cast<FT_BitmapGlyph>(stroked);
        resize(picture, outline.bitmap.width, outline.bitmap.rows, 2);
        copy(outline.bitmap, 0, 0, picture, 2, 0);
        copy(slot->bitmap, slot->bitmap_left - outline.left, outline.top - slot->bitmap_top, picture, 2, 1);
        corner = Vec2(outline.left, outline.top);
    }
    FT_Done_Glyph(stroked);
    return corner;
}

int FontFreeType::getKerning(const Glyph& first, const Glyph& second) const
{
    FT_Vector kerning;
    if (!FT_HAS_KERNING(_face) || FT_Get_Kerning(_face.get(), first.index, second.index, FT_KERNING_DEFAULT, &kerning))
        return 0;
    return kerning.x >> 6;
}

}
