#pragma once

#include "engine/base/Shared.h"
#include "engine/studio/scene/TriggerObj.h"

namespace ccs {

/// Gets the triggers of all scenes. A game with scripts runs them itself: its function `__onParseConfig` gets them as
/// JSON text. For any other game, this class keeps and runs them.
class TriggerMng : public cc::Shared<TriggerMng> {
public:
    ~TriggerMng() { removeAll(); }

    void parse(cc::Json scene);   // adds to the triggers of earlier scenes
    void removeAll();

private:
    friend Shared;
    TriggerMng() = default;

    cc::Vector<TriggerObj*> _triggers;
};

}
