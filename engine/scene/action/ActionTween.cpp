#include "engine/scene/action/ActionTween.h"

#include "engine/scene/node/Node.h"

namespace cc {

void ActionTween::update(float time)
{
    auto* delegate = dynamic_cast<ActionTweenDelegate*>(_target.get());
    if (delegate) delegate->updateTweenAction(_from * (1 - time) + _to * time, _key);
}

}
