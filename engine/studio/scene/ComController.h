#pragma once

#include "engine/2d/node/Component.h"
#include "engine/studio/scene/InputDelegate.h"

namespace ccs {

/// Base of the logic of a game object: it is updated each frame, and may listen to the player.
class ComController : public cc::Component, public InputDelegate {
public:
    static ComController* create() { return cc::autoreleased<ComController>(); }
    static cc::Ref* createInstance() { return create(); }
    ComController() { setName("CCComController"); }

    void onEnter() override
    {
        if (_owner) _owner->scheduleUpdate();   // which updates its components
    }
};

}
