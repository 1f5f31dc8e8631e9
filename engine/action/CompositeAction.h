#pragma once

#include "engine/action/Action.h"

#include <vector>

namespace cc {

/// Base of the actions that run others.
class CompositeAction : public ActionInterval {
public:
    bool contains(const Action* action) const override;
    void startWithTarget(Node* target) override;
    void stop() override;

protected:
    virtual Node* getInnerTarget() const { return _target; }   // on which the others run
    /// Puts another action in the place of the only one, unless that would run itself.
    void setInner(FiniteTimeAction* action);

    std::vector<InnerAction<FiniteTimeAction>> _actions;
};

}
