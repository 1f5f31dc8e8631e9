#pragma once

#include "engine/ui/scroll/ScrollView.h"

namespace cc::ui {

/// A scroll view with its items in a column or in a row. New ones take their places when it is next drawn.
class ListView : public ScrollView {
public:
    enum class Gravity { LEFT, RIGHT, CENTER_HORIZONTAL, TOP, BOTTOM, CENTER_VERTICAL };
    enum class EventType { ON_SELECTED_ITEM_START, ON_SELECTED_ITEM_END };
    using EventCallback = std::function<void(Ref* listView, EventType)>;

    static ListView* create() { return createWithInit<ListView>(); }
    ListView();
    std::string getDescription() const override { return "ListView"; }

    void setItemModel(Widget* model);   // whose copies are the default items
    void pushBackDefaultItem() { insertDefaultItem(_items.size()); }
    void insertDefaultItem(std::ptrdiff_t index);
    void pushBackCustomItem(Widget* item) { insertCustomItem(item, _items.size()); }
    void insertCustomItem(Widget* item, std::ptrdiff_t index);   // at an end, for an index beyond it
    void removeItem(std::ptrdiff_t index);
    void removeLastItem() { removeItem(_items.size() - 1); }
    void removeAllItems();
    Widget* getItem(std::ptrdiff_t index) const;   // null when there is none
    const Vector<Widget*>& getItems() const { return _items; }
    std::ptrdiff_t getIndex(Widget* item) const { return _items.getIndex(item); }
    std::ptrdiff_t getCurSelectedIndex() const { return _selectedIndex; }   // of the item that was touched last

    void setGravity(Gravity gravity);    // across the list
    void setItemsMargin(float margin);   // between the items
    float getItemsMargin() const { return _settings.itemsMargin; }
    void setDirection(Direction direction) override;   // only vertical or horizontal
    void requestRefreshView() { _refreshDirty = true; }
    void refreshView();
    void addEventListener(const EventCallback& callback) { _settings.callback = callback; }   // a swipe has an end, too
    void sortAllChildren() override;

protected:
    void interceptTouchEvent(TouchEventType type, Widget& sender, Touch* touch) override;
    void childLeft(Node* child) override;
    void updateContentSize() override;
    void onSizeChanged() override;
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;
    void copyClonedWidgetChildren(const Widget& model) override;

private:
    void remedyLayoutParameter(Widget& item, std::ptrdiff_t index) const;

    /// What a copy takes over as it is.
    struct Settings {
        RefPtr<Widget> model;
        Gravity gravity = Gravity::CENTER_VERTICAL;
        float itemsMargin = 0;
        EventCallback callback;
    };

    Settings _settings;
    Vector<Widget*> _items;
    std::ptrdiff_t _selectedIndex = 0;
    bool _refreshDirty = true;
};

}
