#include "engine/studio/animation/ActionObject.h"

#include "engine/base/Scheduler.h"

namespace ccs {

using namespace cc;

ActionObject::ActionObject() : _scheduler(Scheduler::getInstance()) {}

ActionObject::~ActionObject() { setPlaying(false); }

void ActionObject::initWithDictionary(Json animation, const ActionNode::WidgetsByTag& widgets)
{
    _name = animation.text("name");
    _loop = animation.flag("loop");
    setUnitTime(animation.number("unittime"));

    float longest = 0;   // in frames
    for (Json entry : animation.list("actionnodelist")) {
        auto* node = autoreleased<ActionNode>();
        node->initWithDictionary(entry, widgets);
        addActionNode(node);
        longest = std::max(longest, float(node->getLastFrameIndex()) - float(node->getFirstFrameIndex()));
    }
    _totalTime = longest * _unitTime;
}

void ActionObject::setUnitTime(float seconds)
{
    _unitTime = seconds;
    for (ActionNode* node : _nodes) node->setUnitTime(seconds);
}

void ActionObject::addActionNode(ActionNode* node)
{
    if (!node) return;
    _nodes.pushBack(node);
    node->setUnitTime(_unitTime);
}

void ActionObject::removeActionNode(ActionNode* node) { _nodes.eraseObject(node); }

bool ActionObject::hasWidgets() const { return std::ranges::any_of(_nodes, &ActionNode::getActionNode); }

void ActionObject::play() { begin(false); }

void ActionObject::play(CallFunc* callback)
{
    _callback = callback;
    play();
}

void ActionObject::stop()
{
    setPlaying(false);
    for (ActionNode* node : _nodes) node->stopAction();
}

void ActionObject::updateToFrameByTime(float time)
{
    _currentTime = time;
    for (ActionNode* node : _nodes) node->updateActionToTimeLine(time);
}

void ActionObject::simulationActionUpdate(float)
{
    // If some of the widgets are in the running scene, the others don't delay the end. If none is, the animation waits
    // until they are shown.
    const bool isShown = std::ranges::any_of(_nodes, &ActionNode::isOnStage);
    const auto delaysEnd = [=](const ActionNode* node) { return node->isRunning() && node->isOnStage() == isShown; };
    if (std::ranges::any_of(_nodes, delaysEnd)) return;
    setPlaying(false);
    if (!isShown && !std::ranges::all_of(_nodes, &ActionNode::isActionDoneOnce)) return;   // the screen was closed

    const unsigned run = _run;
    if (const RefPtr callback = _callback) callback->execute();
    if (_loop && run == _run && hasWidgets()) begin(true);
}

void ActionObject::begin(bool isNextRound)
{
    stop();
    _currentTime = 0;
    for (ActionNode* node : _nodes) node->playAction(isNextRound);
    setPlaying(true);
}

void ActionObject::setPlaying(bool isPlaying)
{
    _isPlaying = isPlaying;
    ++_run;
    const Selector check = selector(&ActionObject::simulationActionUpdate);
    if (isPlaying) _scheduler->schedule(check, this, 0, false);
    else _scheduler->unschedule(check, this);
}

}
