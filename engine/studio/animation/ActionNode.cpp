#include "engine/studio/animation/ActionNode.h"

#include "engine/scene/action/Sequence.h"
#include "engine/ui/Widget.h"

namespace ccs {

using namespace cc;

namespace {

/// Plays the keyframes of one property. Without its tag, the action changes nothing, because another animation controls
/// the property now. It still runs, because games wait for its end.
class Course : public Sequence {
public:
    using Sequence::Sequence;
    Course* clone() const override { return autoreleased<Course>(*this); }
    void update(float time) override
    {
        if (getTag() != INVALID_TAG) Sequence::update(time);
    }
};

/// Uses four letters, so that a game's own actions don't have the same tag.
int tagOf(const char* property) { return property[0] << 24 | property[1] << 16 | property[2] << 8 | property[3]; }

}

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
    for (Track& track : _tracks) track.action = nullptr;
}

int ActionNode::getFirstFrameIndex() const
{
    int first = _tracks.empty() ? 0 : std::numeric_limits<int>::max();
    for (const Track& track : _tracks) first = std::min(first, track.frames.front()->getFrameIndex());
    return first;
}

int ActionNode::getLastFrameIndex() const
{
    int last = _tracks.empty() ? 0 : std::numeric_limits<int>::min();
    for (const Track& track : _tracks) last = std::max(last, track.frames.back()->getFrameIndex());
    return last;
}

void ActionNode::playAction(bool isNextRound)
{
    stopAction();
    _running.clear();
    Node* target = _target.get();
    if (!target) return;
    for (Track& track : _tracks) {
        Action* other = target->getActionByTag(track.tag);
        const bool isMine = !other || !isNextRound;
        if (isMine) {
            if (other) other->setTag(Action::INVALID_TAG);
            showMoment(track.frames, 0);
        }
        if (!track.action) track.action = createAction(track.frames);
        if (!track.action) continue;
        track.action->setTag(isMine ? track.tag : Action::INVALID_TAG);
        _running.push_back(track.action);
        target->runAction(track.action);
    }
}

void ActionNode::stopAction()
{
    const RefPtr target = _target.get();   // its actions may hold the last reference to it
    for (ActionInterval* action : _running)
        if (target) target->stopAction(action);
}

void ActionNode::updateActionToTimeLine(float time)
{
    if (!_target.get()) return;
    for (const Track& track : _tracks) showMoment(track.frames, time);
}

template<class Kind> void ActionNode::readFrames(Json entries)
{
    Frames frames;
    for (Json entry : entries.elements())
        if (entry.has(Kind::key)) frames.push_back(std::make_unique<Kind>(entry));
    if (!frames.empty()) _tracks.push_back({tagOf(Kind::key), std::move(frames), nullptr});
}

/// Returns null if there is only one frame.
ActionInterval* ActionNode::createAction(const Frames& frames) const
{
    Vector<FiniteTimeAction*> steps;
    for (std::size_t i = 1; i < frames.size(); ++i)
        steps.pushBack(frames[i]->getAction(timeBetween(*frames[i - 1], *frames[i])));
    return steps.empty() ? nullptr : autoreleased<Course>(steps);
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

/// Immediately applies this share of the change up to the frame's value. 1 applies all of it.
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
