#include "engine/ui/rich/Flow.h"

#include "engine/base/StringUtils.h"

#include <algorithm>
#include <numeric>
#include <span>

namespace cc::ui {

namespace {

float sum(const std::vector<float>& widths) { return std::accumulate(widths.begin(), widths.end(), 0.0f); }

}

void Flow::add(Node* node)
{
    if (!fits(node->getContentSize().width)) startRow();
    append(node);
}

void Flow::addText(const std::string& text, const TextFont& font, int outlineSize, const Show& show)
{
    if (!isWrapping()) return append(show(text));

    std::u16string units;
    StringUtils::decodeUTF8(text, units);
    std::vector<Line> lines;
    for (std::size_t begin = 0, end; begin <= units.size(); begin = end + 1) {
        end = std::min(units.find(u'\n', begin), units.size());
        const auto line = std::u16string_view(units).substr(begin, end - begin);
        lines.push_back({.widths = font.measureCharacters(line, outlineSize)});
        StringUtils::UTF16ToUTF8(line, lines.back().text);
    }
    float width = 0;
    for (const Line& line : lines) width = std::max(width, sum(line.widths));
    if (width > 0 && _taken > 0 && _taken >= _rowWidth) startRow();   // this one is full
    if (fits(width)) return append(show(text));

    for (const Line& line : lines) {
        if (&line != &lines.front()) startRow();
        if (!line.text.empty()) addLine(line, show);
        else if (&line != &lines.back()) append(show(" "));   // an empty row would have no height
    }
}

void Flow::startRow()
{
    _rows.emplace_back();
    _taken = 0;
}

bool Flow::fits(float width) const
{
    constexpr float tolerance = 0.01f;   // sums of widths are not exact
    return _taken + width <= _rowWidth + tolerance;
}

void Flow::append(Node* node)
{
    if (!node) return;
    _taken += node->getContentSize().width;
    _rows.back().push_back(node);
}

/// A row with room for a third of the width takes a third of the characters, however wide each of them is. Games have
/// their boxes made to measure for this rule.
void Flow::addLine(const Line& line, const Show& show)
{
    std::string_view rest = line.text;
    std::span<const float> widths = line.widths;
    double width = std::accumulate(widths.begin(), widths.end(), 0.0);
    while (!widths.empty() && !fits(width)) {
        const float overflow = float(width) - (_rowWidth - _taken);
        const float share = overflow < width ? 1 - overflow / float(width) : 0;
        std::size_t count = share * widths.size();
        if (count == 0 && _rows.back().empty()) count = 1;   // or no row would ever take it

        const std::string_view part = StringUtils::firstCharacters(rest, count);
        if (!part.empty()) append(show(std::string(part)));
        rest.remove_prefix(part.size());
        width -= std::accumulate(widths.begin(), widths.begin() + count, 0.0);
        widths = widths.subspan(count);
        if (!widths.empty()) startRow();
    }
    if (!rest.empty()) append(show(std::string(rest)));
}

float Flow::heightOf(const Row& row)
{
    float height = 0;
    for (Node* node : row) height = std::max(height, node->getContentSize().height);
    return height;
}

float Flow::getHeight(float space) const
{
    float height = 0;
    for (const Row& row : _rows) height += heightOf(row) + space;
    return height;
}

Size Flow::place(Node& parent, float top, float space, Tags tags) const
{
    Size size;
    float y = top;
    for (int rowNumber = 0; const Row& row : _rows) {
        y -= heightOf(row) + space;
        float x = 0;
        for (int number = 10 * rowNumber++; Node * node : row) {
            node->setAnchorPoint(Vec2::ZERO);
            node->setPosition(x, y);
            parent.addChild(node, 1, tags == Tags::numbered ? number++ : node->getTag());
            x += node->getContentSize().width;
        }
        size.width = std::max(size.width, x);
    }
    size.height = top - y;
    return size;
}

}
