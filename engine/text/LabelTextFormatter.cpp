#include "engine/text/LabelTextFormatter.h"

#include "engine/base/StringUtils.h"
#include "engine/base/Unicode.h"
#include "engine/text/FontAtlas.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>
#include <span>

namespace cc {

namespace {

/// Whether two UTF-16 units are a surrogate pair: one character above U+FFFF.
bool isPair(char16_t first, char16_t second)
{
    return StringUtils::isFirstOfPair(first) && StringUtils::isSecondOfPair(second);
}

/// The one or two units of the character at this index.
std::u16string_view characterAt(std::u16string_view text, std::size_t index)
{
    return text.substr(index, index + 1 < text.size() && isPair(text[index], text[index + 1]) ? 2 : 1);
}

char32_t codeOf(std::u16string_view character)
{
    return character.size() == 1 ? character[0] : 0x10000 + ((character[0] & 0x3FF) << 10 | (character[1] & 0x3FF));
}

/// The number of visible lines, the height of the text's box, and the top of the first line.
struct Block {
    int lines;
    float height;
    float top;
};

Block makeBlock(int lines, float lineHeight, const TextStyle& style)
{
    const float boxHeight = style.dimensions.height;
    if (boxHeight > 0 && lines * lineHeight > boxHeight) lines = std::max(1, int(boxHeight / lineHeight));
    const float height = std::floor(lines * lineHeight);
    if (boxHeight <= 0) return {lines, height, height};
    const float tops[] = {boxHeight, (boxHeight + height) / 2, height};
    return {lines, boxHeight, tops[std::clamp(int(style.vAlignment), 0, 2)]};
}

/// Places all letters. Lines end only at line feeds.
void write(TextLayout& layout, FontAtlas& font, const TextStyle& style)
{
    const std::u16string_view text = layout.text;
    const float lineHeight = font.getFont().getLineHeight();
    const Block block = makeBlock(LabelTextFormatter::countLines(text), lineHeight, style);
    layout.letters.clear();
    std::int64_t pen = 0, width = 0;   // in whole pixels; an int could overflow with a damaged font
    int line = 0;
    float top = std::floor(block.top);
    const Glyph *previous = nullptr, *last = nullptr;
    for (std::size_t i = 0; i < text.size(); ++i) {
        auto& letter = layout.letters.emplace_back();
        if (text[i] == u'\n') {
            if (++line == block.lines) break;
            top = std::floor(block.top - line * lineHeight);
            pen = 0;
            previous = nullptr;
            continue;
        }
        const auto character = characterAt(text, i);
        letter.glyph = font.getGlyph(codeOf(character));
        if (letter.glyph) {
            const Glyph& glyph = *letter.glyph;
            if (previous) pen += font.getKerning(*previous, glyph);
            letter.position = {pen + glyph.offset.x, top - glyph.offset.y};
            pen += glyph.advance;
            width = std::max(width, pen);
            previous = last = &glyph;
        }
        // Letters and units have the same indices, so the second unit gets an empty letter.
        if (character.size() == 2) {
            layout.letters.emplace_back();
            ++i;
        }
    }
    const float overhang = last ? std::max(0.0f, last->cell.size.width - last->advance) : 0;
    layout.size = Size(width + overhang, block.height);
}

/// Removes the spaces at the end of the text, and ends its last line unless that is empty.
void endLine(std::u16string& text)
{
    while (!text.empty() && text.back() != u'\n' && StringUtils::isUnicodeSpace(text.back())) text.pop_back();
    if (!text.empty() && text.back() != u'\n') text += u'\n';
}

// Sorted for a binary search, because each Chinese character needs one.
constexpr std::u16string_view openingMarks = u"\"'([{‘“〈《「『【〔〖〘〚〝（［｛｟｢";
constexpr std::u16string_view closingMarks = u"!\"'),.:;?]}’”…、。〉》」』】〕〗〙〛〞〟！），．：；？］｝｠｡｣､";
static_assert(std::ranges::is_sorted(openingMarks) && std::ranges::is_sorted(closingMarks));

bool opens(char16_t unit) { return std::ranges::binary_search(openingMarks, unit); }

bool closes(char16_t unit) { return std::ranges::binary_search(closingMarks, unit); }

bool isPunctuation(char16_t unit) { return opens(unit) || closes(unit); }

bool isIdeograph(char16_t unit) { return StringUtils::isCJKUnicode(unit) && !isPunctuation(unit); }

/// French has these spaces before "!" and "?".
bool isNoBreakSpace(char16_t unit) { return unit == 0xA0 || unit == 0x202F; }

/// Finds the last position where a line may break: after a space, and before or after a Chinese character. But no line
/// starts with a closing mark or ends with an opening mark, unless a series of marks is too long for one line. In the
/// same way, a line breaks after a no-break space only if it has no other position.
class LineEnd {
public:
    struct Break {
        std::size_t letter = 0;   // the first letter of the next line; 0 if the line can't break
        std::size_t length = 0;   // of the text before the break
    };

    explicit LineEnd(bool breakWithoutSpace) : _breakWithoutSpace(breakWithoutSpace) {}
    const Break& get() const { return _best.letter > 0 ? _best : _lastResort; }

    void pass(char16_t unit, const Break& before)
    {
        if (_previous == u' ' && isNoBreakSpace(unit)) return;   // a line may break after both
        const char16_t previous = std::exchange(_previous, unit);
        const bool wasChinese = _isChinese, isCJK = StringUtils::isCJKUnicode(unit);
        // Punctuation marks count as Chinese after a Chinese character. Full-width marks always do.
        _isChinese = isCJK || ((wasChinese || unit >= u'！') && isPunctuation(unit));
        if (previous == 0 || StringUtils::isUnicodeSpace(unit)) return;
        const bool isBesideChinese = wasChinese || _isChinese;
        if (isNoBreakSpace(previous)) _lastResort = before;
        else if (StringUtils::isUnicodeSpace(previous)) _best = before;
        else if (isBesideChinese && (opens(previous) || closes(unit))) {
            if (isCJK || (isPunctuation(previous) && isPunctuation(unit))) _lastResort = before;
        } else if (isBesideChinese || _breakWithoutSpace) _best = before;
    }

private:
    const bool _breakWithoutSpace;
    char16_t _previous = 0;
    bool _isChinese = false;
    Break _best, _lastResort;
};

/// Breaks lines that are wider than the limit, measured from the first visible pixel to the last. Pixels beyond the
/// advance of their letter are ignored, as in the size of a text. Otherwise a text would wrap in a box of its own size.
std::u16string wrap(const TextLayout& layout, const TextStyle& style)
{
    std::u16string text;
    std::optional<LineEnd> end;   // empty at the start of a line
    float startOfLine = 0;
    for (std::size_t i = 0; i < layout.letters.size(); ++i) {
        const char16_t unit = layout.text[i];
        const auto& [glyph, position] = layout.letters[i];
        if (!glyph) {
            if (unit == u'\n') end.reset();
            if (unit == u'\n' || (!text.empty() && isPair(text.back(), unit))) text += unit;
            continue;
        }
        if (!end) {
            end.emplace(style.breakWithoutSpace);
            startOfLine = position.x - std::min(glyph->offset.x, 0.0f);
        }
        if (!isWithinCharacter(layout.text, i)) end->pass(unit, {i, text.size()});
        const auto [letter, length] = end->get();
        const float right = position.x + std::min(glyph->cell.size.width, glyph->advance - glyph->offset.x);
        const bool overflows = right - startOfLine > style.maxLineWidth;
        // A single closing mark may exceed the limit. Otherwise the character before it would have to move to the next
        // line as well.
        const auto standsOut = [&] { return closes(unit) && !text.empty() && isIdeograph(text.back()); };
        if (!overflows || letter == 0 || StringUtils::isUnicodeSpace(unit) || standsOut()) {
            text += unit;
            continue;
        }
        text.resize(length);
        // Remove the spaces before a word that moves to the next line, but keep them if the line is full at this
        // letter.
        if (letter == i && (style.breakWithoutSpace || StringUtils::isCJKUnicode(unit))) text += u'\n';
        else endLine(text);
        end.reset();
        i = letter - 1;
    }
    return text;
}

void align(TextLayout& layout, const TextStyle& style)
{
    auto& [text, letters, size] = layout;
    size.width = std::max(size.width, style.dimensions.width);
    if (style.hAlignment == TextHAlignment::LEFT) return;
    for (std::size_t begin = 0, end; begin < letters.size(); begin = end + 1) {
        end = std::min(text.find(u'\n', begin), letters.size());
        const auto line = std::span(letters).subspan(begin, end - begin);
        float lineEnd = 0;
        for (auto& [glyph, position] : line)
            if (glyph) lineEnd = std::max(lineEnd, position.x + glyph->cell.size.width);
        const float space = size.width - lineEnd;
        const float shift = style.hAlignment == TextHAlignment::RIGHT ? space : std::floor(space / 2);
        for (auto& letter : line) letter.position.x += shift;
    }
}

void clipMargin(TextLayout& layout, float lineHeight)
{
    float top = 0, bottom = 0;
    bool isFirstLine = true, lineStarts = true;
    for (std::size_t i = 0; i < layout.letters.size(); ++i) {
        const Glyph* glyph = layout.letters[i].glyph;
        if (layout.text[i] == u'\n') {
            isFirstLine = false;
            lineStarts = true;
        }
        if (!glyph || glyph->isEmpty()) continue;
        const float above = glyph->offset.y, below = std::floor(lineHeight) - above - glyph->cell.size.height;
        if (isFirstLine) top = lineStarts ? above : std::min(top, above);
        bottom = lineStarts ? below : std::min(bottom, below);
        lineStarts = false;
    }
    layout.size.height -= top + bottom;
    for (auto& letter : layout.letters) letter.position.y -= bottom;
}

}

void LabelTextFormatter::layOut(TextLayout& layout, FontAtlas& font, const TextStyle& style)
{
    layout.size = Size::ZERO;
    if (layout.text.empty()) return layout.letters.clear();
    write(layout, font, style);
    if (style.maxLineWidth > 0 && layout.size.width > style.maxLineWidth) {
        layout.text = wrap(layout, style);
        write(layout, font, style);
    }
    if (style.dimensions.width > 0 || countLines(layout.text) > 1) align(layout, style);
    if (style.clipMargin) clipMargin(layout, font.getFont().getLineHeight());
}

std::vector<Rect> LabelTextFormatter::locate(std::u16string_view text, FontAtlas& font, const TextStyle& style)
{
    TextLayout layout{.text = std::u16string(text)};
    layOut(layout, font, style);
    const float lineHeight = font.getFont().getLineHeight();
    const int lines = std::max(countLines(layout.text), 1);
    const Block block = makeBlock(lines, lineHeight, style);
    // A line feed at the end of the text starts one more row.
    const int lastRow = makeBlock(lines + 1, lineHeight, style).lines - 1;
    const float rowStart = std::max(layout.size.width, style.dimensions.width) * int(style.hAlignment) / 2;
    float pen = rowStart;
    int row = 0;
    const auto startRow = [&] {
        if (row == lastRow) return;
        ++row;
        pen = rowStart;
    };
    std::vector<Rect> boxes;
    const auto append = [&](float width) {
        boxes.emplace_back(pen, block.height - std::floor(block.top - row * lineHeight), width, lineHeight);
        pen += width;
    };
    std::size_t next = 0;   // index of the next letter in the layout
    for (std::size_t i = 0; i < text.size();) {
        const auto character = characterAt(text, i);
        i += character.size();
        const auto isShown = [&] {
            return next < layout.letters.size() && std::u16string_view(layout.text).substr(next).starts_with(character);
        };
        // Wrapping adds line feeds. It may remove the spaces before them, and characters without a glyph.
        const bool isSpace = StringUtils::isUnicodeSpace(character[0]);
        if (next < layout.letters.size() && !isShown() && !isSpace && font.getGlyph(codeOf(character))) {
            startRow();
            ++next;
        }
        const Glyph* glyph = nullptr;
        if (isShown()) {
            const auto& letter = layout.letters[next];
            next += character.size();
            glyph = letter.glyph;
            if (glyph) pen = letter.position.x - glyph->offset.x;
        }
        append(glyph ? glyph->advance : 0);
        if (character.size() == 2) append(0);
        if (character[0] == u'\n') startRow();
    }
    append(0);
    return boxes;
}

std::vector<float> LabelTextFormatter::measure(std::u16string_view line, FontAtlas& font)
{
    std::vector<float> widths;
    const Glyph* previous = nullptr;
    for (std::size_t i = 0; i < line.size();) {
        const auto character = characterAt(line, i);
        const Glyph* glyph = font.getGlyph(codeOf(character));
        const int kerning = previous && glyph ? font.getKerning(*previous, *glyph) : 0;
        widths.push_back(glyph ? kerning + glyph->advance : 0);
        if (glyph) previous = glyph;
        i += character.size();
    }
    return widths;
}

int LabelTextFormatter::countLines(std::u16string_view text)
{
    return text.empty() ? 0 : 1 + std::count(text.begin(), text.end() - 1, u'\n');
}

}
