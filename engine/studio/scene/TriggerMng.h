#pragma once

#include "engine/base/Shared.h"
#include "engine/studio/scene/TriggerObj.h"

namespace ccs {

/// Takes the triggers of the scenes that are read. A game with scripts runs them itself: it gets them as JSON text in its
/// function `__onParseConfig`. For any other game they are kept and run here.
class TriggerMng : public cc::Shared<TriggerMng> {
public:
    ~TriggerMng() { removeAll(); }

    void parse(cc::Json scene);   // beside those of earlier scenes
    void removeAll();

private:
    friend Shared;
    TriggerMng() = default;

    cc::Vector<TriggerObj*> _triggers;
};

}
