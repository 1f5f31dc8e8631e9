#include "engine/ui/rich/Flow.h"

#include "engine/base/StringUtils.h"
#include "engine/base/Unicode.h"
#include "engine/scene/node/LayerColor.h"

#include <algorithm>
#include <numeric>

namespace cc::ui {

namespace {

float sum(const std::vector<float>& widths) { return std::accumulate(widths.begin(), widths.end(), 0.0f); }

/// Whether a row may end before each code point, and at the end of the line.
std::vector<bool> findBreaks(std::u16string_view line)
{
    std::vector<bool> breaks;
    std::size_t start = 0;   // of the current character; searching from here on keeps long rows of flags fast
    for (std::size_t i = 0; i < line.size(); ++i) {
        if (!isWithinCharacter(line.substr(start), i - start)) start = i;
        if (!StringUtils::isSecondOfPair(line[i])) breaks.push_back(start == i);
    }
    breaks.push_back(true);
    return breaks;
}

/// Returns null if the font is missing.
Node* show(const std::string& part, const RichLook& look)
{
    Label* label = Label::create(part, look.font.name, look.font.size);
    if (!label) return nullptr;
    if (look.outlineSize > 0) label->enableOutline(look.outlineColor, look.outlineSize);
    if (look.shadow) label->enableShadow(Color4B::BLACK, Size(2, -2), 0);
    label->setColor(look.color);
    label->setOpacity(look.opacity);
    label->setTextColor(look.textColor);

    Node* shown = label;
    if (look.underlineSize > 0) {
        const Size size = label->getContentSize();
        auto* line = LayerColor::create(look.underlineColor, size.width, float(look.underlineSize));
        line->setPosition(0, -1);
        label->setAnchorPoint(Vec2::ZERO);
        shown = Node::create();
        shown->setCascadeColorEnabled(true);
        shown->setCascadeOpacityEnabled(true);
        shown->setContentSize(size);
        shown->addChild(line);
        shown->addChild(label);
    }
    shown->setUserObject(const_cast<RichPart*>(look.link));
    return shown;
}

}

void Flow::rewind(const Position& position, float rowWidth)
{
    _rowWidth = rowWidth;
    _usedWidth = position.usedWidth;
    _rows.resize(position.row + 1);
    _rows.back().nodes.resize(position.node);
    _firstNewRow = position.row;
}

void Flow::add(RichPart& part, PartNodes& partNodes)
{
    _current = &partNodes;
    part.addTo(*this);
    part.markShown();
    partNodes.end = {_rows.size() - 1, _rows.back().nodes.size(), _usedWidth};
}

void Flow::remove(const PartNodes& partNodes)
{
    std::ranges::copy_if(partNodes.nodes, std::back_inserter(_removed), [](Node* node) { return node; });
}

void Flow::add(Node* node)
{
    if (_current->nodes.empty() || _current->nodes.front() != node) replaceNodes({.nodes = {node}});
    if (node && !fits(node->getContentSize().width)) startRow();
    append(node);
}

void Flow::addText(const RichLook& look)
{
    if (look == _current->look && _current->rowWidth == _rowWidth && _current->usedWidth == _usedWidth) {
        for (Node* node : _current->nodes) {
            if (node) append(node);
            else startRow();
        }
        return;
    }
    replaceNodes({look, _rowWidth, _usedWidth});
    const std::size_t firstRow = _rows.size() - 1, firstNode = _rows.back().nodes.size();
    breakText(look);
    for (std::size_t i = firstRow; i < _rows.size(); ++i) {
        auto& nodes = _current->nodes;
        if (i > firstRow) nodes.emplace_back();
        const auto& row = _rows[i].nodes;
        nodes.insert(nodes.end(), row.begin() + (i == firstRow ? firstNode : 0), row.end());
    }
}

void Flow::breakText(const RichLook& look)
{
    if (!isWrapping()) return append(show(look.text, look));

    std::u16string units;
    StringUtils::decodeUTF8(look.text, units);
    std::vector<Line> lines;
    for (std::size_t begin = 0, end; begin <= units.size(); begin = end + 1) {
        end = std::min(units.find(u'\n', begin), units.size());
        const auto line = std::u16string_view(units).substr(begin, end - begin);
        lines.push_back({.widths = look.font.measureCharacters(line, std::max(look.outlineSize, 0))});
        StringUtils::UTF16ToUTF8(line, lines.back().text);
        lines.back().breaks = findBreaks(line);
    }
    float width = 0;
    for (const Line& line : lines) width = std::max(width, sum(line.widths));
    if (width > 0 && _usedWidth > 0 && _usedWidth >= _rowWidth) startRow();   // the current row is full
    if (fits(width)) return append(show(look.text, look));

    for (const Line& line : lines) {
        if (&line != &lines.front()) startRow();
        if (!line.text.empty()) addLine(line, look);
        else if (&line != &lines.back()) append(show(" ", look));   // an empty row would have no height
    }
}

void Flow::startRow()
{
    _rows.emplace_back();
    _usedWidth = 0;
}

/// Replaces the nodes of the part that is being added.
void Flow::replaceNodes(PartNodes partNodes)
{
    remove(*_current);
    *_current = std::move(partNodes);
}

bool Flow::fits(float width) const
{
    constexpr float tolerance = 0.01f;   // sums of widths are not exact
    return _usedWidth + width <= _rowWidth + tolerance;
}

void Flow::append(Node* node)
{
    if (!node) return;
    _usedWidth += node->getContentSize().width;
    _rows.back().nodes.push_back(node);
}

/// If the row has space for a third of the line's width, it takes a third of its characters, whatever the width of
/// each. The boxes in games were sized for this rule. The row takes fewer characters only if they would exceed it by
/// far.
void Flow::addLine(const Line& line, const RichLook& look)
{
    std::string_view rest = line.text;
    std::span<const float> widths = line.widths;
    double width = std::accumulate(widths.begin(), widths.end(), 0.0);
    while (!widths.empty() && !fits(width)) {
        const float overflow = float(width) - (_rowWidth - _usedWidth);
        const float fraction = overflow < width ? 1 - overflow / float(width) : 0;
        std::size_t count = countWithin(rest, widths.first(fraction * widths.size()));
        const auto breaks = line.breaks.end() - 1 - widths.size();   // of the rest
        while (!breaks[count]) --count;
        if (count == 0 && _rows.back().nodes.empty()) {   // take at least one character, or this would never end
            ++count;
            while (!breaks[count]) ++count;
        }

        const std::string_view part = StringUtils::firstCharacters(rest, count);
        if (!part.empty()) append(show(std::string(part), look));
        rest.remove_prefix(part.size());
        width -= std::accumulate(widths.begin(), widths.begin() + count, 0.0);
        widths = widths.subspan(count);
        if (!widths.empty()) startRow();
    }
    if (!rest.empty()) append(show(std::string(rest), look));
}

/// Returns the number of characters that fit into the row. They may exceed its width slightly.
std::size_t Flow::countWithin(std::string_view text, std::span<const float> widths) const
{
    constexpr float tolerance = 10;
    float right = _usedWidth;
    for (std::size_t i = 0; i < widths.size(); ++i) {
        right += widths[i];
        const std::string_view character = StringUtils::firstCharacters(text, 1);
        if (right > _rowWidth + tolerance && character != " ") return i;   // a space is invisible
        text.remove_prefix(character.size());
    }
    return widths.size();
}

float Flow::heightOf(const Row& row)
{
    float height = 0;
    for (Node* node : row.nodes) height = std::max(height, node->getContentSize().height);
    return height;
}

void Flow::layOut(Node& parent, float top, float space)
{
    const auto removed = std::exchange(_removed, {});
    for (Node* node : removed) parent.removeChild(node, false);

    bool hasNew = false;   // then the nodes after it are added or sorted again, to keep the drawing order
    for (std::size_t number = _firstNewRow; number < _rows.size(); ++number) {
        Row& row = _rows[number];
        row.bottom = (number > 0 ? _rows[number - 1].bottom : top) - (heightOf(row) + space);
        float x = 0;
        for (int count = 10 * int(number); Node * node : row.nodes) {
            node->setAnchorPoint(Vec2::ZERO);
            node->setPosition(x, row.bottom);
            x += node->getContentSize().width;
            const int tag = _tags == Tags::numbered ? count++ : node->getTag();
            if (node->getParent() != &parent) {
                parent.addChild(node, 1, tag);
                hasNew = true;
            } else {
                node->setTag(tag);
                if (hasNew) parent.reorderChild(node, 1);
            }
        }
    }
    // Nodes of scripts that are still shown keep their running actions. The others are cleaned up.
    for (Node* node : removed)
        if (!node->getParent()) node->cleanup();
}

}
