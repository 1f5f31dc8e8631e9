#pragma once

#include "engine/ui/scroll/ScrollView.h"

namespace cc::ui {

/// A scroll view that arranges its items in a column or a row. New items get their positions before the next frame is
/// drawn.
class ListView : public ScrollView {
public:
    enum class Gravity { LEFT, RIGHT, CENTER_HORIZONTAL, TOP, BOTTOM, CENTER_VERTICAL };
    enum class EventType { ON_SELECTED_ITEM_START, ON_SELECTED_ITEM_END };
    using EventCallback = Callback<void(Ref* listView, EventType)>;

    static ListView* create() { return createWithInit<ListView>(); }
    ListView();
    std::string getDescription() const override { return "ListView"; }

    void setItemModel(Widget* model);   // default items are copies of this widget
    void pushBackDefaultItem() { insertDefaultItem(_items.size()); }
    void insertDefaultItem(std::ptrdiff_t index);
    void pushBackCustomItem(Widget* item) { insertCustomItem(item, _items.size()); }
    void insertCustomItem(Widget* item, std::ptrdiff_t index);   // an index out of range means the nearest end
    void removeItem(std::ptrdiff_t index);
    void removeLastItem() { removeItem(_items.size() - 1); }
    void removeAllItems();
    Widget* getItem(std::ptrdiff_t index) const;   // null when there is none
    const Vector<Widget*>& getItems() const { return _items; }
    std::ptrdiff_t getIndex(Widget* item) const { return _items.getIndex(item); }
    /// The index of the last item that was touched.
    std::ptrdiff_t getCurSelectedIndex() const { return _selectedIndex; }

    void setGravity(Gravity gravity);    // alignment across the scroll direction
    void setItemsMargin(float margin);   // the space between the items
    float getItemsMargin() const { return _settings.itemsMargin; }
    void setDirection(Direction direction) override;   // vertical or horizontal; ignores others
    void requestRefreshView() { _refreshDirty = true; }
    void refreshView();
    /// The end event is also sent after a touch that has scrolled the list.
    void addEventListener(const EventCallback& callback) { _settings.callback = callback; }
    void sortAllChildren() override;

protected:
    void interceptTouchEvent(TouchEventType type, Widget& sender, Touch* touch) override;
    void onChildRemoved(Node* child) override;
    void updateContentSize() override;
    void onSizeChanged() override;
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;
    void copyClonedWidgetChildren(const Widget& model) override;

private:
    void remedyLayoutParameter(Widget& item, std::ptrdiff_t index) const;

    /// Copied by clone().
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
