#include "engine/ui/rich/Flow.h"

#include "engine/2d/node/LayerColor.h"
#include "engine/base/StringUtils.h"
#include "engine/math/View.h"

#include <algorithm>
#include <numeric>

namespace cc::ui {

namespace {

float sum(const std::vector<float>& widths) { return std::accumulate(widths.begin(), widths.end(), 0.0f); }

/// Null for a font that can't be had.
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

void Flow::goBackTo(const Place& place, float rowWidth)
{
    _rowWidth = rowWidth;
    _taken = place.taken;
    _rows.resize(place.row + 1);
    _rows.back().nodes.resize(place.node);
    _firstNewRow = place.row;
}

void Flow::add(RichPart& part, Shown& shown)
{
    _shown = &shown;
    part.addTo(*this);
    part.markShown();
    shown.end = {_rows.size() - 1, _rows.back().nodes.size(), _taken};
}

void Flow::remove(const Shown& shown)
{
    std::ranges::copy_if(shown.nodes, std::back_inserter(_removed), [](Node* node) { return node; });
}

void Flow::add(Node* node)
{
    if (_shown->nodes.empty() || _shown->nodes.front() != node) replaceShown({.nodes = {node}});
    if (node && !fits(node->getContentSize().width)) startRow();
    append(node);
}

void Flow::addText(const RichLook& look)
{
    if (look == _shown->look && _shown->rowWidth == _rowWidth && _shown->taken == _taken) {
        for (Node* node : _shown->nodes) node ? append(node) : startRow();
        return;
    }
    replaceShown({look, _rowWidth, _taken});
    const std::size_t firstRow = _rows.size() - 1, firstNode = _rows.back().nodes.size();
    breakText(look);
    for (std::size_t i = firstRow; i < _rows.size(); ++i) {
        auto& nodes = _shown->nodes;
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
    }
    float width = 0;
    for (const Line& line : lines) width = std::max(width, sum(line.widths));
    if (width > 0 && _taken > 0 && _taken >= _rowWidth) startRow();   // this one is full
    if (fits(width)) {
        Node* whole = show(look.text, look);
        if (!whole || excessOf(whole->getContentSize().width) == 0) return append(whole);
    }

    for (const Line& line : lines) {
        if (&line != &lines.front()) startRow();
        if (!line.text.empty()) addLine(line, look);
        else if (&line != &lines.back()) append(show(" ", look));   // an empty row would have no height
    }
}

void Flow::startRow()
{
    _rows.emplace_back();
    _taken = 0;
}

/// In place of what the part has been shown as.
void Flow::replaceShown(Shown shown)
{
    remove(*_shown);
    *_shown = std::move(shown);
}

bool Flow::fits(float width) const
{
    constexpr float tolerance = 0.01f;   // sums of widths are not exact
    return _taken + width <= _rowWidth + tolerance;
}

/// How far a label would stand out of the row, which may end within a pixel.
float Flow::excessOf(float width) const
{
    constexpr float pixel = 0.99f;   // sums of widths are not exact
    const float excess = _taken + width - _rowWidth;
    return excess * View::scale < pixel ? 0 : excess;
}

void Flow::append(Node* node)
{
    if (!node) return;
    _taken += node->getContentSize().width;
    _rows.back().nodes.push_back(node);
}

/// A row with room for a third of the width takes a third of the characters, however wide each of them is. Games have
/// their boxes made to measure for this rule, so it takes fewer only where these would stand out of it.
void Flow::addLine(const Line& line, const RichLook& look)
{
    std::string_view rest = line.text;
    std::span<const float> widths = line.widths;
    double width = std::accumulate(widths.begin(), widths.end(), 0.0);
    while (!rest.empty()) {
        std::size_t count = widths.size();
        if (!fits(width)) {
            const float overflow = float(width) - (_rowWidth - _taken);
            const float share = overflow < width ? 1 - overflow / float(width) : 0;
            count = share * widths.size();
        }
        count = addWhatFits(rest, widths, count, look);
        rest.remove_prefix(StringUtils::firstCharacters(rest, count).size());
        width -= std::accumulate(widths.begin(), widths.begin() + count, 0.0);
        widths = widths.subspan(count);
        if (!rest.empty()) startRow();
    }
}

/// Of so many characters. Answers how many these are.
std::size_t Flow::addWhatFits(
    std::string_view text, std::span<const float> widths, std::size_t count, const RichLook& look)
{
    const std::size_t least = _rows.back().nodes.empty();   // or no row would ever take it
    for (count = std::max(count, least); count > 0;) {
        std::string_view part = StringUtils::firstCharacters(text, count);
        Node* node = show(std::string(part), look);
        float width = node ? node->getContentSize().width : 0;
        for (auto last = count; part.ends_with(' '); part.remove_suffix(1)) width -= widths[--last];   // nobody sees it
        float excess = excessOf(width);
        if (excess == 0 || count == least) {
            append(node);
            break;
        }
        while (excess > 0 && count > least) excess -= widths[--count];
    }
    return count;
}

float Flow::heightOf(const Row& row)
{
    float height = 0;
    for (Node* node : row.nodes) height = std::max(height, node->getContentSize().height);
    return height;
}

void Flow::place(Node& parent, float top, float space)
{
    const auto removed = std::exchange(_removed, {});
    for (Node* node : removed) parent.removeChild(node, false);

    bool hasNew = false;   // whatever follows is drawn behind it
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
    // What runs on the nodes of a script goes on, unless they are no longer shown.
    for (Node* node : removed)
        if (!node->getParent()) node->cleanup();
}

}
