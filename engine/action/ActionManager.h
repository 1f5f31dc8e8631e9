#pragma once

#include "engine/base/Vector.h"
#include "engine/math/Vec.h"

#include <memory>
#include <unordered_map>

namespace cc {

class Action;
class Follow;
class Node;

/// Steps the running actions of all nodes, once a frame. It owns the actions, and the nodes while they have any.
/// Actions may come and go while it does so, from within actions too: what an action starts runs in the same frame, and
/// what that one starts at once waits for the next.
class ActionManager : public Ref {
public:
    ActionManager();
    ~ActionManager() override;

    void update(float dt);

    /// Starts the action. `paused` counts for a node that has no other action. One that runs already starts again.
    void addAction(Action* action, Node* target, bool paused);
    void removeAllActions();
    void removeAllActionsFromTarget(Node* target);
    void removeAction(Action* action);
    void removeActionByTag(int tag, Node* target);
    Action* getActionByTag(int tag, const Node* target) const;
    std::ptrdiff_t getNumberOfRunningActionsInTarget(const Node* target) const;

    void pauseTarget(Node* target);
    void resumeTarget(Node* target);
    Vector<Node*> pauseAllRunningActions();   // answers those that ran
    void resumeTargets(const Vector<Node*>& targets);

    /// For a node that is cleaned up. If one of its actions did that, the instants after that still happen.
    void endActionsOf(Node* node);
    bool isFinishing() const { return _isFinishing; }   // such an action: nothing in it repeats now

    void catchUpLater(Follow* follow);   // once all actions have taken their step in this frame
    void hasMoved(const Node* node, const Vec2& from, const Vec2& to);   // by an action: cameras let it

private:
    struct Target;
    Target* find(const Node* node) const;
    void step(Target& target, float dt);
    void remove(Target& target, std::size_t index);
    void remove(Target& target);

    std::vector<std::unique_ptr<Target>> _targets;   // in order of arrival; those without a node are gone
    std::unordered_map<const Node*, Target*> _targetOfNode;
    std::vector<RefPtr<Follow>> _late;
    Target* _stepped = nullptr;
    const Action* _current = nullptr;   // that is being stepped
    std::size_t _nextAction = 0;        // of the target that is being stepped
    unsigned _frame = 0;
    bool _isFinishing = false;    // its node is cleaned up, but the action that is being stepped ends after that
    bool _isNewStepped = false;   // the action that is being stepped came in this frame; what it starts has to wait
};

}
