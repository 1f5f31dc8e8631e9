#pragma once

#include "engine/scene/action/Action.h"

#include <vector>

namespace cc {

/// Base class of actions that run other actions.
class CompositeAction : public ActionInterval {
public:
    bool contains(const Action* action) const override;
    void startWithTarget(Node* target) override;
    void stop() override;
    bool visitMovements(const MovementVisitor& visit) override;

protected:
    virtual Node* getInnerTarget() const { return _target; }   // the node on which the inner actions run
    /// Logs if the inner action was started on another node, too. It only runs on the node that started it last.
    void checkTarget(const FiniteTimeAction& inner) const;
    void updateInner(FiniteTimeAction& inner, float time) const
    {
        checkTarget(inner);
        inner.updateIfRunning(time);
    }
    /// Replaces the only inner action, unless the new one contains this action.
    void setInner(FiniteTimeAction* action);

    std::vector<InnerAction<FiniteTimeAction>> _actions;
};

}
