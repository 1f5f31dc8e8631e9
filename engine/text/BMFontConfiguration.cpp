#include "engine/text/BMFontConfiguration.h"

#include "engine/base/ByteReader.h"
#include "engine/base/Scanning.h"
#include "engine/file/FileUtils.h"

#include <charconv>
#include <cmath>

namespace cc {

namespace {

/// The value of a key in a line such as: page id=0 file="letters.png"
std::string_view find(std::string_view line, std::string_view key)
{
    for (auto equals = line.find('='); equals != line.npos; equals = line.find('=')) {
        const auto name = line.substr(0, equals);
        line.remove_prefix(equals + 1);
        const char end = line.starts_with('"') ? '"' : ' ';
        if (end == '"') line.remove_prefix(1);
        const auto value = line.substr(0, line.find(end));
        if (name.substr(name.find_last_of(' ') + 1) == key) return value;
        line.remove_prefix(value.size());
    }
    return {};
}

/// The number of a key. 0 if it is missing, not a number, or larger than any character code or texture.
float findNumber(std::string_view line, std::string_view key)
{
    const auto value = find(line, key);
    float number = 0;
    std::from_chars(value.data(), value.data() + value.size(), number);
    return std::fabs(number) < 1e7f ? number : 0;
}

void parse(std::string_view text, BMFontConfiguration& font)
{
    while (!text.empty()) {
        auto line = takeUntil(text, "\n");
        if (line.ends_with('\r')) line.remove_suffix(1);
        const auto kind = line.substr(0, line.find(' '));
        const auto readExact = [line](std::string_view key) { return findNumber(line, key); };
        const auto read = [&](std::string_view key) { return int(readExact(key)); };
        if (kind == "char") {
            const unsigned id = read("id");
            font.glyphs[id] = {
                .index = id,
                .advance = read("xadvance"),
                .offset = Vec2(read("xoffset"), read("yoffset")),
                .cell = Rect(readExact("x"), readExact("y"), readExact("width"), readExact("height")),
                .page = read("page"),
            };
        } else if (kind == "kerning") {
            font.kernings[font.kerningKey(read("first"), read("second"))] = read("amount");
        } else if (kind == "common") {
            font.commonHeight = read("lineHeight");
        } else if (kind == "page") {
            font.atlasNames.emplace_back(find(line, "file"));
        }
    }
}

Glyph readGlyph(ByteReader& block)
{
    const auto coordinate = [&block] { return float(block.little<std::uint16_t>()); };
    const auto distance = [&block] { return std::int16_t(block.little<std::uint16_t>()); };
    Glyph glyph;
    glyph.index = block.little<std::uint32_t>();
    glyph.cell = {coordinate(), coordinate(), coordinate(), coordinate()};
    glyph.offset = {float(distance()), float(distance())};
    glyph.advance = distance();
    glyph.page = block.little<std::uint8_t>();
    block.skip(1);   // the colour channels that have the glyph
    return glyph;
}

void parse(ByteReader file, BMFontConfiguration& font)
{
    enum Kind { COMMON = 2, PAGES, GLYPHS, KERNINGS };
    file.skip(4);   // "BMF" and a version
    while (!file.rest().empty()) {
        const int kind = file.little<std::uint8_t>();
        const auto content = file.take(file.little<std::uint32_t>());
        ByteReader block(content);
        const auto next = [&block] { return block.little<std::uint32_t>(); };
        if (kind == COMMON) {
            font.commonHeight = block.little<std::uint16_t>();
        } else if (kind == PAGES) {
            std::string_view names(reinterpret_cast<const char*>(content.data()), content.size());
            while (!names.empty()) font.atlasNames.emplace_back(takeUntil(names, {"\0", 1}));
        } else if (kind == GLYPHS) {
            for (Glyph glyph = readGlyph(block); !block.isCut(); glyph = readGlyph(block))
                font.glyphs[glyph.index] = glyph;
        } else if (kind == KERNINGS) {
            while (block.rest().size() >= 10) {
                const unsigned first = next(), second = next();
                font.kernings[font.kerningKey(first, second)] = std::int16_t(block.little<std::uint16_t>());
            }
        }
    }
}

}

std::shared_ptr<const BMFontConfiguration> BMFontConfiguration::create(const std::string& fntFile)
{
    auto* files = FileUtils::getInstance();
    const Data file = files->getDataFromFile(fntFile);
    auto font = std::make_shared<BMFontConfiguration>();
    if (file.text().starts_with("BMF")) parse(ByteReader(file.bytes()), *font);
    else parse(file.text(), *font);
    for (auto& name : font->atlasNames) name = files->fullPathFromRelativeFile(name, fntFile);
    return font->glyphs.empty() || font->atlasNames.empty() || font->commonHeight < 1 ? nullptr : font;
}

}
