#include "engine/2d/action/Action.h"

#include "engine/2d/Node.h"
#include "engine/director/Director.h"

#include <algorithm>

namespace cc {

Action::Action() = default;
Action::~Action() = default;
Action::Action(const Action&) : Action() {}

void Action::startWithTarget(Node* target) { _originalTarget = _target = target; }

void Action::stop() { _originalTarget = _target = nullptr; }

void Action::setTarget(Node* target) { _target = target; }
void Action::setOriginalTarget(Node* target) { _originalTarget = target; }

bool ActionInterval::initWithDuration(float duration)
{
    _duration = duration > 0 ? duration : floatEpsilon;
    return true;
}

void ActionInterval::startWithTarget(Node* target)
{
    FiniteTimeAction::startWithTarget(target);
    _elapsed = 0;
    _firstTick = true;
}

void ActionInterval::step(float dt)
{
    if (!std::exchange(_firstTick, false)) _elapsed += dt;
    update(_elapsed < _duration ? std::max(0.0f, _elapsed / _duration) : 1);
}

Speed* Speed::create(ActionInterval* action, float speed)
{
    return action ? autoreleased<Speed>(action, speed) : nullptr;
}

void Speed::startWithTarget(Node* target)
{
    Action::startWithTarget(target);
    _innerAction->startWithTarget(target);
}

void Speed::stop()
{
    _innerAction->stop();
    Action::stop();
}

Follow* Follow::create(Node* followedNode, const Rect& boundary)
{
    return followedNode ? autoreleased<Follow>(followedNode, boundary) : nullptr;
}

Follow::Follow(Node* followedNode, const Rect& boundary)
    : _followedNode(followedNode), _boundary(boundary), _boundarySet(!boundary.equals(Rect::ZERO))
{}
Follow::~Follow() = default;

Follow* Follow::clone() const { return autoreleased<Follow>(*this); }

bool Follow::isDone() const { return !_followedNode->isRunning(); }

void Follow::step(float)
{
    const Size& window = Director::getInstance()->getWinSize();
    Vec2 position = Vec2(window.width / 2, window.height / 2) - _followedNode->getPosition();
    if (_boundarySet) {
        // A world smaller than the window rests in its middle.
        auto clamp = [](float position, float lowest, float highest) {
            return lowest > highest ? (lowest + highest) / 2 : std::clamp(position, lowest, highest);
        };
        position.x = clamp(position.x, window.width - _boundary.getMaxX(), -_boundary.getMinX());
        position.y = clamp(position.y, window.height - _boundary.getMaxY(), -_boundary.getMinY());
    }
    _target->setPosition(position);
}

}
