#pragma once

#include "engine/2d/menu/MenuItem.h"
#include "engine/scene/event/TouchTarget.h"
#include "engine/scene/node/Layer.h"

namespace cc {

class Value;
using ValueVector = std::vector<Value>;

/// A menu of items that can be tapped. Its position is the middle of the window, and the items are placed relative to
/// that. A touch that begins on an item may slide to another one. The item under the touch at its end is activated.
class Menu : public Layer, public TouchTarget {
public:
    static Menu* create() { return createWithInit<Menu>(); }
    static Menu* createWithArray(const Vector<MenuItem*>& items);
    bool init() override { return initWithArray({}); }
    bool initWithArray(const Vector<MenuItem*>& items);
    std::string getDescription() const override;

    virtual void setEnabled(bool enabled) { _enabled = enabled; }   // doesn't end a touch that is already on an item
    bool isEnabled() const { return _enabled; }

    // ---- layout: these set the positions of all items, in the order in which they were added
    void alignItemsVertically() { alignItemsVerticallyWithPadding(5); }
    void alignItemsVerticallyWithPadding(float padding);   // the first item at the top
    void alignItemsHorizontally() { alignItemsHorizontallyWithPadding(5); }
    void alignItemsHorizontallyWithPadding(float padding);   // the first item on the left
    /// Places the items in rows, from top to bottom. `rows` has the number of items in each row; the rest gets one more
    /// row.
    void alignItemsInColumnsWithArray(const ValueVector& rows);
    /// Places the items in columns, from left to right. `columns` has the number of items in each column; the rest gets
    /// one more column.
    void alignItemsInRowsWithArray(const ValueVector& columns);

    void onExit() override;
    bool isTouchedBy(Touch* touch) override;
    const Node* getPressedItem() const override { return _selectedItem; }
    void clearPressed(Touch*) override { select(nullptr); }
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

protected:
    MenuItem* getItemForTouch(Touch* touch) const;

private:
    void select(MenuItem* item);

    bool _enabled = true;
    bool _tracking = false;   // a touch began on an item and hasn't ended
    RefPtr<MenuItem> _selectedItem;
};

}
