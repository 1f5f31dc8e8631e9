#pragma once

#include "engine/2d/menu/MenuItem.h"
#include "engine/2d/node/Layer.h"
#include "engine/event/TouchTarget.h"

namespace cc {

class Value;
using ValueVector = std::vector<Value>;

/// Holds items that can be tapped, with its origin in the middle of the window. A finger that came down on an item may
/// slide to another one, and activates the one it leaves from.
class Menu : public Layer, public TouchTarget {
public:
    static Menu* create() { return createWithInit<Menu>(); }
    static Menu* createWithArray(const Vector<MenuItem*>& items);
    bool init() override { return initWithArray({}); }
    bool initWithArray(const Vector<MenuItem*>& items);
    std::string getDescription() const override;

    virtual void setEnabled(bool enabled) { _enabled = enabled; }   // a finger that is on an item may finish
    bool isEnabled() const { return _enabled; }

    // ---- layout: sets the positions of all children, in their order
    void alignItemsVertically() { alignItemsVerticallyWithPadding(5); }
    void alignItemsVerticallyWithPadding(float padding);   // the first one on top
    void alignItemsHorizontally() { alignItemsHorizontallyWithPadding(5); }
    void alignItemsHorizontallyWithPadding(float padding);   // the first one on the left
    // In lines of so many items; what is left over makes one more line.
    void alignItemsInColumnsWithArray(const ValueVector& rows);   // from the top
    void alignItemsInRowsWithArray(const ValueVector& columns);   // from the left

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
    bool _tracking = false;   // a finger, until it is lifted
    RefPtr<MenuItem> _selectedItem;
};

}
