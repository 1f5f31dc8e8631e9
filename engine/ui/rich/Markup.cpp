#include "engine/ui/rich/Markup.h"

#include <algorithm>
#include <cstdlib>

namespace cc::ui {

namespace {

int toNumber(std::string_view value) { return int(std::strtol(std::string(value).c_str(), nullptr, 10)); }

/// Two hexadecimal digits each for red, green, blue and alpha.
Color4B toColor(std::string_view value)
{
    const auto bits = std::uint32_t(std::strtoul(std::string(value).c_str(), nullptr, 16));
    return {std::uint8_t(bits >> 24), std::uint8_t(bits >> 16), std::uint8_t(bits >> 8), std::uint8_t(bits)};
}

/// Returns the text between the quotes, or the whole value if there are none.
std::string_view unquote(std::string_view value)
{
    const auto quote = value.find('"');
    if (quote == value.npos) return value;
    value.remove_prefix(quote + 1);
    return value.substr(0, value.find('"'));
}

struct Tag {
    std::string_view name;
    bool needsValue;
    void (*open)(MarkupStyle& style, std::string_view value);
    void (*close)(MarkupStyle& style, const MarkupStyle& start);
    MarkupPiece::Kind piece = MarkupPiece::text;   // for tags that insert something instead of changing the style
};
using S = MarkupStyle;
using V = std::string_view;
constexpr Tag tags[] = {
    // If the name in a text begins with several of these names, the first one applies.
    {"size", true, [](S& style, V value) { style.fontSize = toNumber(value); },
        [](S& style, const S& start) { style.fontSize = start.fontSize; }},
    {"fontname", true, [](S& style, V value) { style.font = unquote(value); },
        [](S& style, const S& start) { style.font = start.font; }},
    {"outline", true,
        [](S& style, V value) {
            style.outline = toNumber(value);
            if (const auto color = value.find('='); color != value.npos)
                style.outlineColor = toColor(value.substr(color + 1));
        },
        [](S& style, const S& start) { style.outline = start.outline, style.outlineColor = start.outlineColor; }},
    {"shadow", false, [](S& style, V) { style.shadow = true; },
        [](S& style, const S& start) { style.shadow = start.shadow; }},
    {"link", true, [](S& style, V value) { style.link = unquote(value); },
        [](S& style, const S& start) { style.link = start.link; }},
    {"img", true, nullptr, nullptr, MarkupPiece::image},
    {"color", true, [](S& style, V value) { style.color = toColor(value); },
        [](S& style, const S& start) { style.color = start.color; }},
    {"u", false,
        [](S& style, V value) {
            style.underline = true;
            if (!value.empty()) style.underlineColor = toColor(value);
        },
        [](S& style, const S& start) {
            style.underline = start.underline, style.underlineColor = start.underlineColor;
        }},
    {"br", false, nullptr, nullptr, MarkupPiece::lineBreak},
};

class Parser {
public:
    explicit Parser(const MarkupStyle& start) : _start(start), _style(start) {}

    std::vector<MarkupPiece> parse(std::string_view markup)
    {
        while (!markup.empty()) {
            const auto bracket = markup.find('<');
            addText(markup.substr(0, bracket));
            if (bracket == markup.npos) break;
            markup.remove_prefix(bracket + 1);
            markup.remove_prefix(readTag(markup));
        }
        return std::move(_pieces);
    }

private:
    /// Only the first line feed becomes a piece of its own, which leaves a gap between the rows.
    void addText(std::string_view text)
    {
        const auto lineFeed = text.find('\n');
        add(MarkupPiece::text, text.substr(0, lineFeed));
        if (lineFeed == text.npos) return;
        _pieces.push_back({MarkupPiece::lineFeed});
        add(MarkupPiece::text, text.substr(lineFeed + 1));
    }

    void add(MarkupPiece::Kind kind, std::string_view content)
    {
        if (!content.empty()) _pieces.push_back({kind, std::string(content), _style});
    }

    /// Returns the length of the tag, or 0 if there is none.
    std::size_t readTag(std::string_view text)
    {
        const bool closes = text.starts_with('/');
        const std::string_view name = text.substr(closes);
        const auto tag = std::ranges::find_if(tags, [&](const Tag& t) { return name.starts_with(t.name); });
        if (tag == std::end(tags)) return 0;
        const auto end = text.find('>');
        if (end == text.npos) return text.size();
        const std::string_view inside = text.substr(0, end);
        const auto equals = inside.find('=');
        const std::string_view value = equals == inside.npos ? std::string_view() : inside.substr(equals + 1);

        if (tag->piece == MarkupPiece::lineBreak) _pieces.push_back({tag->piece});
        else if (closes && tag->close) tag->close(_style, _start);
        else if (closes || (tag->needsValue && value.empty())) return end + 1;
        else if (tag->open) tag->open(_style, value);
        else add(tag->piece, unquote(value));
        return end + 1;
    }

    const MarkupStyle _start;
    MarkupStyle _style;
    std::vector<MarkupPiece> _pieces;
};

}

std::vector<MarkupPiece> parseMarkup(std::string_view markup, const MarkupStyle& start)
{
    return Parser(start).parse(markup);
}

}
