#include "engine/ui/rich/Flow.h"

#include "engine/base/Text.h"

namespace cc::ui {

void Flow::add(Node* node)
{
    const float width = node->getContentSize().width;
    if (_taken + width > _rowWidth && !isAtStart()) startRow();
    _taken += width;
    _rows.back().push_back(node);
}

void Flow::addText(const std::string& text, const TextFont& font, int outlineSize,
    const std::function<Node*(const std::string& part)>& show)
{
    const auto addPart = [&](const std::string& part) {
        if (Node* node = show(part)) {
            _taken += node->getContentSize().width;
            _rows.back().push_back(node);
        }
    };
    if (!isWrapping()) return addPart(text);

    std::u16string units;
    StringUtils::decodeUTF8(text, units);
    const auto ends = font.measure(units, outlineSize);
    for (std::size_t begin = 0; begin < units.size();) {
        const float start = begin > 0 ? ends[begin - 1] : 0;
        constexpr float tolerance = 0.01f;   // sums of widths are not exact
        const auto limit = std::upper_bound(ends.begin() + begin, ends.end(), start + _rowWidth - _taken + tolerance);
        std::size_t end = std::min<std::size_t>(limit - ends.begin(), units.find(u'\n', begin));
        if (end == begin && units[begin] != u'\n') {
            if (!isAtStart()) {
                startRow();
                continue;
            }
            while (++end < units.size() && ends[end] == ends[begin]) {}   // a row takes at least one letter
        }
        std::string part;
        StringUtils::UTF16ToUTF8(std::u16string_view(units).substr(begin, end - begin), part);
        if (!part.empty()) addPart(part);
        if (end < units.size()) startRow();
        begin = end < units.size() && units[end] == u'\n' ? end + 1 : end;
    }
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

Size Flow::place(Node& parent, float top, float space) const
{
    Size size;
    float y = top;
    for (const Row& row : _rows) {
        y -= heightOf(row) + space;
        float x = 0;
        for (Node* node : row) {
            node->setAnchorPoint(Vec2::ZERO);
            node->setPosition(x, y);
            parent.addChild(node);
            x += node->getContentSize().width;
        }
        size.width = std::max(size.width, x);
    }
    size.height = top - y;
    return size;
}

}
