#include "engine/2d/menu/Menu.h"

#include "engine/base/StringUtils.h"
#include "engine/base/Value.h"
#include "engine/math/View.h"
#include "engine/scene/event/Touch.h"
#include "engine/scene/node/ClippingArea.h"

#include <span>

namespace cc {

Menu* Menu::createWithArray(const Vector<MenuItem*>& items)
{
    return cc::create<Menu>([&](Menu& menu) { return menu.initWithArray(items); });
}

bool Menu::initWithArray(const Vector<MenuItem*>& items)
{
    if (!Layer::init()) return false;
    setPosition(getContentSize().width / 2, getContentSize().height / 2);
    for (int i = 0; MenuItem * item : items) addChild(item, i++);
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
    alwaysListenToTouches();
    return true;
}

std::string Menu::getDescription() const { return StringUtils::format("<Menu | Tag = %d>", _tag); }

// ---- layout

namespace {

/// Puts the items side by side, centred on 0. Calls `place` for each item with the position of its middle.
template<class Length, class Place>
void alignInLine(const Vector<Node*>& items, float padding, Length length, Place place)
{
    float total = -padding;
    for (Node* item : items) total += length(item) + padding;
    float start = -total / 2;
    for (Node* item : items) {
        place(item, start + length(item) / 2);
        start += length(item) + padding;
    }
}

using Line = std::span<Node* const>;

std::vector<Line> splitIntoLines(const Vector<Node*>& items, const ValueVector& counts)
{
    std::vector<Line> lines;
    Line rest(items.begin(), items.end());
    for (const Value& count : counts) {
        const auto size = std::min(std::size_t(std::max(count.asInt(), 0)), rest.size());
        if (size) lines.push_back(rest.first(size));
        rest = rest.subspan(size);
    }
    if (!rest.empty()) lines.push_back(rest);
    return lines;
}

/// The largest width or height, rounded down to whole points.
int largest(Line items, float Size::*side)
{
    float largest = 0;
    for (Node* item : items) largest = std::max(largest, item->getContentSize().*side);
    return int(largest);
}

}

void Menu::alignItemsVerticallyWithPadding(float padding)
{
    alignInLine(
        _children, padding, [](Node* item) { return item->getContentSize().height * item->getScaleY(); },
        [](Node* item, float middle) { item->setPosition(0, -middle); });
}

void Menu::alignItemsHorizontallyWithPadding(float padding)
{
    alignInLine(
        _children, padding, [](Node* item) { return item->getContentSize().width * item->getScaleX(); },
        [](Node* item, float middle) { item->setPosition(middle, 0); });
}

void Menu::alignItemsInColumnsWithArray(const ValueVector& rows)
{
    const auto lines = splitIntoLines(_children, rows);
    int height = -5;
    for (Line row : lines) height += largest(row, &Size::height) + 5;

    const float width = View::size.width;
    float y = float(height / 2);
    for (Line row : lines) {
        const float step = width / float(row.size() + 1);
        float x = step - width / 2;
        for (Node* item : row) {
            item->setPosition(x, y - item->getContentSize().height / 2);
            x += step;
        }
        y -= float(largest(row, &Size::height) + 5);
    }
}

// The total size is computed with gaps of 5 points between items and 10 between columns, but the items are placed with
// 10 and 5. Games have adapted their screens to the resulting positions, so don't correct this.
void Menu::alignItemsInRowsWithArray(const ValueVector& columns)
{
    const auto lines = splitIntoLines(_children, columns);
    int width = -10;
    for (Line column : lines) width += largest(column, &Size::width) + 10;

    float x = float(-(width / 2));
    for (Line column : lines) {
        const int columnWidth = largest(column, &Size::width);
        int height = -5;
        for (Node* item : column) height += int(item->getContentSize().height + 5);
        float y = float(height) - View::size.height / 2;
        for (Node* item : column) {
            item->setPosition(x + float(columnWidth / 2), y);
            y -= item->getContentSize().height + 10;
        }
        x += float(columnWidth + 5);
    }
}

// ---- touches

void Menu::onExit()
{
    _tracking = false;
    Layer::onExit();
}

MenuItem* Menu::getItemForTouch(Touch* touch) const
{
    const Vec2 location = touch->getLocation();
    for (auto child = _children.rbegin(); child != _children.rend(); ++child) {   // from the topmost item to the lowest
        auto* item = dynamic_cast<MenuItem*>(*child);
        if (item && item->isVisible() && item->isEnabled() &&
            Rect(Vec2::ZERO, item->getContentSize()).containsPoint(item->convertToNodeSpace(location)))
            return item;
    }
    return nullptr;
}

void Menu::select(MenuItem* item)
{
    if (item == _selectedItem) return;
    const RefPtr previous = std::exchange(_selectedItem, item);
    if (previous) previous->unselected();
    if (item) item->selected();
}

bool Menu::isTouchedBy(Touch* touch)
{
    return !_tracking && _enabled && _visible && isShownAt(*this, touch->getLocation()) && getItemForTouch(touch);
}

bool Menu::onTouchBegan(Touch* touch, Event*)
{
    if (!isTouchedBy(touch)) return false;
    select(getItemForTouch(touch));
    _tracking = _selectedItem;
    return _tracking;
}

void Menu::onTouchMoved(Touch* touch, Event*) { select(getItemForTouch(touch)); }

void Menu::onTouchEnded(Touch* touch, Event*)
{
    // A pause clears the selection, and only a move of the touch would set it again. So look up the item here.
    const RefPtr item = _tracking && !_selectedItem ? getItemForTouch(touch) : _selectedItem.get();
    select(nullptr);
    _tracking = false;
    if (item && item->getParent() == this) item->activate();
}

void Menu::onTouchCancelled(Touch*, Event*)
{
    select(nullptr);
    _tracking = false;
}

}
