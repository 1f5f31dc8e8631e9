#pragma once

#include "engine/scene/node/Component.h"
#include "engine/studio/scene/InputDelegate.h"

namespace ccs {

/// Base class for the logic of a game object. It is updated in each frame, and can handle input.
class ComController : public cc::Component, public InputDelegate {
public:
    static ComController* create() { return cc::autoreleased<ComController>(); }
    static cc::Ref* createInstance() { return create(); }
    ComController() { setName("CCComController"); }

    void onEnter() override
    {
        if (_owner) _owner->scheduleUpdate();   // the owner updates its components
    }
};

}
