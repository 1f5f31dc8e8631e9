#pragma once

#include "engine/scene/action/Action.h"

#include <string>

namespace cc {

/// Interface of nodes with a property that an ActionTween can change.
class ActionTweenDelegate {
public:
    virtual ~ActionTweenDelegate() = default;
    virtual void updateTweenAction(float value, const std::string& key) = 0;
};

/// Slides the strip of a cc.ControlSwitch from one position to another. `key` isn't used. On other nodes, the action
/// does nothing.
class ActionTween : public ActionInterval {
public:
    static ActionTween* create(float duration, const std::string& key, float from, float to)
    {
        return autoreleased<ActionTween>(duration, key, from, to);
    }
    ActionTween(float duration, const std::string& key, float from, float to) : _key(key), _from(from), _to(to)
    {
        initWithDuration(duration);
    }
    ActionTween* clone() const override { return autoreleased<ActionTween>(*this); }
    ActionTween* reverse() const override { return create(_duration, _key, _to, _from); }
    void update(float time) override;

private:
    std::string _key;
    float _from, _to;
};

}
