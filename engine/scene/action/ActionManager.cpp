#include "engine/scene/action/ActionManager.h"

#include "engine/base/Complaint.h"
#include "engine/scene/action/Follow.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/node/Node.h"

#include <span>

namespace cc {

struct ActionManager::Target {
    struct Running {
        RefPtr<Action> action;
        unsigned firstFrame;
    };
    RefPtr<Node> node;   // null after the last action has ended
    std::vector<Running> actions;
    bool paused;
};

ActionManager::ActionManager() = default;
ActionManager::~ActionManager() = default;

void ActionManager::update(float dt)
{
    if (_stepped) return;   // an action has called this function
    ++_frame;
    for (std::size_t i = 0; i < _targets.size(); ++i)   // actions may add targets
        if (!_targets[i]->paused) step(*_targets[i], dt);
    for (const auto& follow : _late) follow->catchUp();
    _late.clear();
    _stepped = nullptr;
    _isNewStepped = false;
    std::erase_if(_targets, [](auto& target) { return !target->node; });
}

void ActionManager::addAction(Action* action, Node* node, bool paused)
{
    if (!action || !node) return;
    if (action->getTarget() && action->getTarget() != node)
        complain("ActionManager: an action that ran on one node was started on another one; give each node a clone()");
    RefPtr keep(action);
    removeAction(action);   // an action that is listed twice would run twice as fast
    Target* target = find(node);
    if (!target) {
        _targets.emplace_back(new Target{.node = node, .actions = {}, .paused = paused});
        target = _targetOfNode[node] = _targets.back().get();
    }
    chooseAxes(*action, *target);
    target->actions.push_back({keep, _frame + _isNewStepped});
    action->_listedUnder = node;
    if (action == _current) _isFinishing = false;   // the action starts again
    action->startWithTarget(node);
}

void ActionManager::removeAllActions()
{
    for (std::size_t i = 0; i < _targets.size(); ++i) remove(*_targets[i]);
}

void ActionManager::removeAllActionsFromTarget(Node* node)
{
    if (Target* target = find(node)) remove(*target);
}

void ActionManager::removeAction(Action* action)
{
    Target* target = action ? find(action->_listedUnder) : nullptr;
    if (!target) return;
    auto found = std::ranges::find_if(target->actions, [=](auto& running) { return running.action == action; });
    if (found != target->actions.end()) remove(*target, found - target->actions.begin());
}

void ActionManager::removeActionByTag(int tag, Node* node) { removeAction(getActionByTag(tag, node)); }

Action* ActionManager::getActionByTag(int tag, const Node* node) const
{
    if (Target* target = find(node))
        for (auto& [action, _] : target->actions)
            if (action->getTag() == tag) return action;
    return nullptr;
}

std::ptrdiff_t ActionManager::getNumberOfRunningActionsInTarget(const Node* node) const
{
    Target* target = find(node);
    return target ? target->actions.size() : 0;
}

void ActionManager::pauseTarget(Node* node)
{
    if (Target* target = find(node)) target->paused = true;
}

void ActionManager::resumeTarget(Node* node)
{
    if (Target* target = find(node)) target->paused = false;
}

Vector<Node*> ActionManager::pauseAllRunningActions()
{
    Vector<Node*> paused;
    for (auto& target : _targets) {
        if (!target->node || target->paused) continue;
        target->paused = true;
        paused.pushBack(target->node);
    }
    return paused;
}

void ActionManager::resumeTargets(const Vector<Node*>& nodes)
{
    for (Node* node : nodes) resumeTarget(node);
}

void ActionManager::endActionsOf(Node* node)
{
    if (_stepped && _stepped->node == node) _isFinishing = true;
    removeAllActionsFromTarget(node);
}

bool ActionManager::isLedByNewer(const Node* node, float Vec2::*axis) const
{
    if (!_stepped) return false;   // a script calls `update`
    const auto newer = std::span(_stepped->actions).subspan(_nextAction);
    return std::ranges::any_of(newer, [&](auto& running) {
        return running.action->visitMovements([&](auto& movement) { return movement.takesOver(node, axis); });
    });
}

void ActionManager::catchUpLater(Follow* follow)
{
    // If several Follow actions move the same node, only the last one applies.
    std::erase_if(_late, [=](auto& other) { return other->getTarget() == follow->getTarget(); });
    _late.emplace_back(follow);
}

void ActionManager::hasMoved(const Node* node, const Vec2& from, const Vec2& to)
{
    for (const auto& follow : _late)
        if (follow->getTarget() == node) follow->letMove(from, to);
}

ActionManager::Target* ActionManager::find(const Node* node) const
{
    auto found = _targetOfNode.find(node);
    return found == _targetOfNode.end() ? nullptr : found->second;
}

/// Decides whether a new action leads its node along x, along y, or both. With {x = 80, y = node:getPositionY()}, a
/// script moves a falling node aside, and not back up. So while an older action moves the node, the new one doesn't
/// lead it to an x or y that the node already has. But if the node already has both, the new action leads it back: for
/// example, a card that is collected while the cards are dealt.
void ActionManager::chooseAxes(Action& action, const Target& target)
{
    const bool isMoving = std::ranges::any_of(target.actions, [](auto& older) {
        return older.action->visitMovements([](auto& movement) { return movement.hasDestination(); });
    });
    Vec2 extent;
    action.visitMovements([&](auto& movement) {
        extent += movement.getExtent(target.node->getPosition());
        return false;
    });
    const bool x = extent.x > 1, y = extent.y > 1;   // scripts may round positions
    using enum MotionAction::Lead;
    const auto other = isMoving && (x || y) ? never : whileMoving;
    action.visitMovements([&](auto& movement) {
        movement.setLead(x ? always : other, y ? always : other);
        return false;
    });
}

void ActionManager::step(Target& target, float dt)
{
    RefPtr keep(target.node);   // an action may remove its own node
    _stepped = &target;
    for (_nextAction = 0; _nextAction < target.actions.size();) {
        const auto [action, firstFrame] = target.actions[_nextAction++];
        if (firstFrame > _frame) continue;
        _current = action;
        _isNewStepped = firstFrame == _frame;
        action->stepIfRunning(dt);
        const bool wasFinishing = _isFinishing;
        _isFinishing = false;
        if (wasFinishing && action->getTarget() == keep) action->stop();
        const bool isStillListed = _nextAction > 0 && target.actions[_nextAction - 1].action == action;
        if (isStillListed && (!action->getTarget() || action->isDone())) remove(target, _nextAction - 1);
    }
}

void ActionManager::remove(Target& target, std::size_t index)
{
    if (target.actions.size() == 1) return remove(target);
    RefPtr removed(target.actions[index].action);   // destroyed last, because destructors may call the manager
    target.actions.erase(target.actions.begin() + index);
    if (&target == _stepped && index < _nextAction) --_nextAction;
    removed->stop();
}

void ActionManager::remove(Target& target)
{
    if (!target.node) return;
    _targetOfNode.erase(target.node);
    if (&target == _stepped) _nextAction = 0;
    const auto actions = std::exchange(target.actions, {});
    const auto node = std::exchange(target.node, nullptr);
    for (auto& [action, _] : actions)
        if (!_isFinishing || action != _current) action->stop();
}

}
