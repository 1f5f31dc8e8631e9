#include "engine/ui/scroll/ListView.h"

#include "engine/base/Complaint.h"
#include "engine/ui/scroll/InnerContainer.h"

#include <cmath>

namespace cc::ui {

namespace {

/// Returns NONE for a gravity that doesn't apply to this direction of the list.
LinearLayoutParameter::LinearGravity toLinear(ListView::Gravity gravity, bool isVertical)
{
    using To = LinearLayoutParameter::LinearGravity;
    switch (gravity) {
    case ListView::Gravity::LEFT: return isVertical ? To::LEFT : To::NONE;
    case ListView::Gravity::RIGHT: return isVertical ? To::RIGHT : To::NONE;
    case ListView::Gravity::CENTER_HORIZONTAL: return isVertical ? To::CENTER_HORIZONTAL : To::NONE;
    case ListView::Gravity::TOP: return isVertical ? To::NONE : To::TOP;
    case ListView::Gravity::BOTTOM: return isVertical ? To::NONE : To::BOTTOM;
    case ListView::Gravity::CENTER_VERTICAL: return isVertical ? To::NONE : To::CENTER_VERTICAL;
    }
    return To::NONE;
}

}

ListView::ListView()
{
    _innerContainer->setList(true);
    setLayoutType(Type::VERTICAL);
}

void ListView::copySpecialProperties(const Widget& model)
{
    ScrollView::copySpecialProperties(model);
    _settings = static_cast<const ListView&>(model)._settings;
}

void ListView::copyClonedWidgetChildren(const Widget& model)
{
    for (const Widget* item : static_cast<const ListView&>(model)._items) pushBackCustomItem(item->clone());
}

// ---- items

void ListView::setItemModel(Widget* model)
{
    if (model) _settings.model = model;
}

void ListView::insertDefaultItem(std::ptrdiff_t index)
{
    if (_settings.model) insertCustomItem(_settings.model->clone(), index);
}

void ListView::insertCustomItem(Widget* item, std::ptrdiff_t index)
{
    const RefPtr keep(item);
    if (!item || !takeFromParent(*item)) return;
    index = std::clamp<std::ptrdiff_t>(index, 0, _items.size());
    _items.insert(index, item);
    remedyLayoutParameter(*item, index);
    requestRefreshView();
    addChild(item);   // last, so that handlers of the item find it in the list
}

void ListView::removeItem(std::ptrdiff_t index)
{
    if (Widget* item = getItem(index)) removeChild(item);
}

void ListView::removeAllItems()
{
    _items.clear();   // first, or the list would be searched for each removed item
    removeAllChildren();
}

void ListView::onChildRemoved(Node* child)
{
    if (auto* item = dynamic_cast<Widget*>(child)) _items.eraseObject(item);
    requestRefreshView();
}

void ListView::updateContentSize()
{
    if (!_refreshDirty) return;
    holdEvents(true);   // a handler must not change the scene graph, which may be visited now
    refreshView();
    holdEvents(false);
}

Widget* ListView::getItem(std::ptrdiff_t index) const { return elementAt(_items, index); }

void ListView::interceptTouchEvent(TouchEventType type, Widget& sender, Touch* touch)
{
    ScrollView::interceptTouchEvent(type, sender, touch);
    if (type == TouchEventType::MOVED) return;
    Widget* item = &sender;
    while (item && item->getParent() != _innerContainer) item = item->getWidgetParent();
    if (item) _selectedIndex = getIndex(item);
    const bool isStart = type == TouchEventType::BEGAN;
    _settings.callback(this, isStart ? EventType::ON_SELECTED_ITEM_START : EventType::ON_SELECTED_ITEM_END);
}

// ---- arrangement

void ListView::setGravity(Gravity gravity)
{
    if (gravity == _settings.gravity) return;
    _settings.gravity = gravity;
    requestRefreshView();
}

void ListView::setItemsMargin(float margin)
{
    if (!std::isfinite(margin) || margin == _settings.itemsMargin) return;
    _settings.itemsMargin = margin;
    requestRefreshView();
}

void ListView::setDirection(Direction direction)
{
    if (direction != Direction::VERTICAL && direction != Direction::HORIZONTAL) return;
    setLayoutType(direction == Direction::VERTICAL ? Type::VERTICAL : Type::HORIZONTAL);
    ScrollView::setDirection(direction);
    requestRefreshView();
}

void ListView::refreshView()
{
    _refreshDirty = false;
    const bool isVertical = getDirection() == Direction::VERTICAL;
    float length = _items.empty() ? 0 : (_items.size() - 1) * _settings.itemsMargin;
    for (std::ptrdiff_t i = 0; i < _items.size(); ++i) {
        Widget& item = *_items[i];
        item.setLocalZOrder(int(i));
        remedyLayoutParameter(item, i);
        length += isVertical ? item.getSize().height : item.getSize().width;
        if (_running && item.getSize() == Size::ZERO && item.getChildrenCount() > 0)
            complain("An item of a ListView has no size: call setSize, because layouts ignore setContentSize");
    }
    _innerContainer->requestDoLayout();
    resizeContent(isVertical ? Size(getSize().width, length) : Size(length, getSize().height));
}

void ListView::remedyLayoutParameter(Widget& item, std::ptrdiff_t index) const
{
    auto* parameter = item.findLayoutParameter<LinearLayoutParameter>();
    if (!parameter) {
        parameter = LinearLayoutParameter::create();
        item.setLayoutParameter(parameter);
    }
    const bool isVertical = getDirection() == Direction::VERTICAL;
    const float margin = index > 0 ? _settings.itemsMargin : 0;
    parameter->setMargin(isVertical ? Margin{.top = margin} : Margin{.left = margin});
    const auto gravity = toLinear(_settings.gravity, isVertical);
    if (gravity != LinearLayoutParameter::LinearGravity::NONE) parameter->setGravity(gravity);
}

void ListView::sortAllChildren()
{
    ScrollView::sortAllChildren();
    updateContentSize();
}

void ListView::onSizeChanged()
{
    ScrollView::onSizeChanged();
    for (Widget* item : _items) item->updateSizeAndPosition();
    requestRefreshView();
}

}
