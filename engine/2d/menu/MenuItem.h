#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/node/Node.h"

namespace cc {

/// Base of the items in a Menu. Derived classes show images or text.
class MenuItem : public Node {
public:
    using Callback = cc::Callback<void(Ref* item)>;

    bool initWithCallback(const Callback& callback);
    std::string getDescription() const override;

    void setCallback(const Callback& callback) { _callback = callback; }
    virtual void activate();                        // as a tap does: calls the callback, unless the item is disabled
    virtual void selected() { _selected = true; }   // called when a touch comes onto the item
    virtual void unselected() { _selected = false; }
    bool isSelected() const { return _selected; }
    virtual void setEnabled(bool enabled) { _enabled = enabled; }
    bool isEnabled() const { return _enabled; }
    Rect rect() const;   // in the coordinates of the menu; ignores scale and rotation

protected:
    bool _selected = false;
    bool _enabled = false;   // set by the `init` functions

private:
    Callback _callback;
};

}
