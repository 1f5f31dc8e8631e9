#include "engine/studio/animation/ActionNode.h"

#include "engine/action/Sequence.h"
#include "engine/ui/Widget.h"

namespace ccs {

using namespace cc;

void ActionNode::initWithDictionary(Json node, const WidgetsByTag& widgets)
{
    const auto entries = node.at("actionframelist");
    readFrames<ActionMoveFrame>(entries);
    readFrames<ActionScaleFrame>(entries);
    readFrames<ActionRotationFrame>(entries);
    readFrames<ActionFadeFrame>(entries);
    readFrames<ActionTintFrame>(entries);
    const auto found = widgets.find(node.integer("ActionTag"));
    _target = found == widgets.end() ? nullptr : found->second;
}

void ActionNode::setUnitTime(float seconds)
{
    _unitTime = seconds;
    _action = nullptr;
}

int ActionNode::getFirstFrameIndex() const
{
    int first = _tracks.empty() ? 0 : std::numeric_limits<int>::max();
    for (const Frames& frames : _tracks) first = std::min(first, frames.front()->getFrameIndex());
    return first;
}

int ActionNode::getLastFrameIndex() const
{
    int last = _tracks.empty() ? 0 : std::numeric_limits<int>::min();
    for (const Frames& frames : _tracks) last = std::max(last, frames.back()->getFrameIndex());
    return last;
}

void ActionNode::playAction()
{
    stopAction();
    Node* target = _target.get();
    if (target && !_action) _action = createAction();
    _running = target ? _action : nullptr;
    if (_running) target->runAction(_running);
}

void ActionNode::stopAction()
{
    if (Node* target = _target.get()) target->stopAction(_running);
}

void ActionNode::updateActionToTimeLine(float time)
{
    if (!_target.get()) return;
    for (const Frames& frames : _tracks) showMoment(frames, time);
}

template<class Kind> void ActionNode::readFrames(Json entries)
{
    Frames frames;
    for (Json entry : entries.elements())
        if (entry.has(Kind::key)) frames.push_back(std::make_unique<Kind>(entry));
    if (!frames.empty()) _tracks.push_back(std::move(frames));
}

/// All properties set out at once, each from its first frame. Null when none has a second one.
ActionInterval* ActionNode::createAction() const
{
    Vector<FiniteTimeAction*> sequences;
    for (const Frames& frames : _tracks) {
        Vector<FiniteTimeAction*> steps;
        for (std::size_t i = 1; i < frames.size(); ++i)
            steps.pushBack(frames[i]->getAction(timeBetween(*frames[i - 1], *frames[i])));
        if (!steps.empty()) sequences.pushBack(Sequence::create(steps));
    }
    return Spawn::create(sequences);
}

float ActionNode::timeBetween(const ActionFrame& from, const ActionFrame& to) const
{
    return (float(to.getFrameIndex()) - float(from.getFrameIndex())) * _unitTime;
}

void ActionNode::showMoment(const Frames& frames, float time)
{
    const auto found = std::ranges::find_if(frames, [&](auto& frame) { return timeOf(*frame) >= time; });
    if (found == frames.end()) return;
    const ActionFrame& next = **found;
    if (found == frames.begin() || timeOf(next) == time) return easingToFrame(next);
    const ActionFrame& before = *found[-1];
    easingToFrame(before);
    easingToFrame(next, (time - timeOf(before)) / timeBetween(before, next), &before);
}

/// Takes the widget that share of the way to the frame, at once.
void ActionNode::easingToFrame(const ActionFrame& frame, float share, const ActionFrame* source)
{
    Node* target = _target.get();
    if (!target) return;
    ActionInterval* action = frame.getAction(1, source);
    action->startWithTarget(target);
    action->update(share);
    action->stop();
}

}
