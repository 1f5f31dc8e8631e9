#pragma once

#include "engine/base/Current.h"
#include "engine/base/Vector.h"
#include "engine/math/Vec.h"

#include <memory>
#include <unordered_map>

namespace cc {

class Action;
class Follow;
class Node;

/// Advances the running actions of all nodes once per frame. It owns the actions, and keeps nodes alive while they have
/// any. Actions may be added and removed at any time, also by other actions. An action that another one starts takes
/// its first step in the same frame, unless the other actions of its node have already taken theirs. If it starts a
/// third action in that step, that one waits for the next frame.
class ActionManager : public Ref, public Current<ActionManager> {
public:
    ActionManager();
    ~ActionManager() override;

    void update(float dt);

    /// Starts an action, or restarts it if it is running. `paused` applies only if the node has no other action.
    void addAction(Action* action, Node* target, bool paused);
    void removeAllActions();
    void removeAllActionsFromTarget(Node* target);
    void removeAction(Action* action);
    void removeActionByTag(int tag, Node* target);
    Action* getActionByTag(int tag, const Node* target) const;
    std::ptrdiff_t getNumberOfRunningActionsInTarget(const Node* target) const;

    void pauseTarget(Node* target);
    void resumeTarget(Node* target);
    Vector<Node*> pauseAllRunningActions();   // returns the nodes whose actions were running
    void resumeTargets(const Vector<Node*>& targets);

    /// Ends the actions of a node that is cleaned up. If one of them has caused the cleanup, the actions without a
    /// duration that follow directly in its sequence still run.
    void endActionsOf(Node* node);
    /// Whether these actions are running now. Meanwhile, a Repeat must not start another cycle.
    bool isFinishing() const { return _isFinishing; }

    /// Whether an action that has started after the current one is leading the node along this axis.
    bool isLedByNewer(const Node* node, float Vec2::*axis) const;

    void catchUpLater(Follow* follow);   // calls `catchUp` after all actions have taken their step in this frame
    /// Called by actions that move a node, so that Follow accepts the movement.
    void hasMoved(const Node* node, const Vec2& from, const Vec2& to);

private:
    struct Target;
    Target* find(const Node* node) const;
    static void chooseAxes(Action& action, const Target& target);
    void step(Target& target, float dt);
    void remove(Target& target, std::size_t index);
    void remove(Target& target);

    /// In the order in which they came; the node is null after its last action has ended.
    std::vector<std::unique_ptr<Target>> _targets;
    std::unordered_map<const Node*, Target*> _targetOfNode;
    std::vector<RefPtr<Follow>> _late;
    Target* _stepped = nullptr;
    const Action* _current = nullptr;   // the action that is taking its step
    std::size_t _nextAction = 0;        // index of the action of _stepped that comes next
    unsigned _frame = 0;
    bool _isFinishing = false;    // the node of _current was cleaned up, but _current may finish its step
    bool _isNewStepped = false;   // _current was started in this frame; actions that it starts have to wait
};

}
