#pragma once

#include "engine/2d/node/Node.h"

namespace cc {

/// Something in a Menu that can be tapped. What it looks like is up to the classes below it.
class MenuItem : public Node {
public:
    using Callback = std::function<void(Ref* item)>;

    bool initWithCallback(const Callback& callback);
    std::string getDescription() const override;

    void setCallback(const Callback& callback) { _callback = callback; }
    virtual void activate();   // as if it were tapped: calls back and tells scripts, unless it is disabled
    virtual void selected() { _selected = true; }   // a finger is on it
    virtual void unselected() { _selected = false; }
    bool isSelected() const { return _selected; }
    virtual void setEnabled(bool enabled) { _enabled = enabled; }
    bool isEnabled() const { return _enabled; }
    Rect rect() const;   // in the menu, without scale and rotation

protected:
    bool _selected = false;
    bool _enabled = false;   // until it is initialised

private:
    Callback _callback;
};

}
