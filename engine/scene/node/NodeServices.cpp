#include "engine/base/Scheduler.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/node/ComponentContainer.h"
#include "engine/scene/node/Scene.h"

namespace cc {

// ---- colour and opacity

void Node::setOpacity(std::uint8_t opacity)
{
    _displayedOpacity = _realOpacity = opacity;
    updateCascadeOpacity();
}

void Node::updateCascadeOpacity() { updateDisplayedOpacity(_parent ? _parent->getOpacityFor(this) : 255); }

std::uint8_t Node::getOpacityFor(const Node*) const { return isCascadeOpacityEnabled() ? getDisplayedOpacity() : 255; }

void Node::updateDisplayedOpacity(std::uint8_t parentOpacity)
{
    _displayedOpacity = _realOpacity * parentOpacity / 255;
    updateColor();
    if (_cascadeOpacityEnabled) forEachChild([this](Node* child) { child->updateDisplayedOpacity(_displayedOpacity); });
}

void Node::setCascadeOpacityEnabled(bool enabled)
{
    if (enabled == _cascadeOpacityEnabled) return;
    _cascadeOpacityEnabled = enabled;
    if (enabled) updateCascadeOpacity();
    else disableCascadeOpacity();
}

void Node::disableCascadeOpacity()
{
    _displayedOpacity = _realOpacity;
    forEachChild([](Node* child) { child->updateDisplayedOpacity(255); });
}

void Node::setColor(const Color3B& color)
{
    _displayedColor = _realColor = color;
    updateCascadeColor();
}

void Node::updateCascadeColor() { updateDisplayedColor(_parent ? _parent->getColorFor(this) : Color3B::WHITE); }

Color3B Node::getColorFor(const Node*) const { return isCascadeColorEnabled() ? getDisplayedColor() : Color3B::WHITE; }

void Node::updateDisplayedColor(const Color3B& parentColor)
{
    _displayedColor = tinted(_realColor, parentColor);
    updateColor();
    if (_cascadeColorEnabled) forEachChild([this](Node* child) { child->updateDisplayedColor(_displayedColor); });
}

void Node::setCascadeColorEnabled(bool enabled)
{
    if (enabled == _cascadeColorEnabled) return;
    _cascadeColorEnabled = enabled;
    if (enabled) updateCascadeColor();
    else disableCascadeColor();
}

void Node::disableCascadeColor()
{
    forEachChild([](Node* child) { child->updateDisplayedColor(Color3B::WHITE); });
}

// ---- shaders

void Node::setGLProgramState(GLProgramState* glProgramState) { _glProgramState = glProgramState; }

GLProgram* Node::getGLProgram() const { return _glProgramState ? _glProgramState->getGLProgram() : nullptr; }

void Node::setGLProgram(GLProgram* glProgram)
{
    if (glProgram == getGLProgram()) return;
    _glProgramState = glProgram ? GLProgramState::getOrCreateWithGLProgram(glProgram) : nullptr;
}

// ---- time

void Node::setScheduler(Scheduler* scheduler)
{
    if (!scheduler || scheduler == _scheduler) return;
    unscheduleAllSelectors();
    _scheduler = scheduler;
}

void Node::scheduleUpdateWithPriority(int priority) { _scheduler->scheduleUpdate(this, priority, !_running); }

void Node::scheduleUpdateWithPriorityLua(const Callback<void(float)>& function, int priority)
{
    unscheduleUpdate();
    _scriptUpdate = function;
    scheduleUpdateWithPriority(priority);
}

void Node::unscheduleUpdate()
{
    _scheduler->unscheduleUpdate(this);
    _scriptUpdate = nullptr;
}

void Node::schedule(Selector selector, float interval, unsigned repeat, float delay)
{
    _scheduler->schedule(selector, this, interval, repeat, delay, !_running);
}

void Node::unschedule(Selector selector)
{
    if (selector) _scheduler->unschedule(selector, this);
}

void Node::unscheduleAllSelectors() { _scheduler->unscheduleAllForTarget(this); }

void Node::update(float delta)
{
    _scriptUpdate(delta);
    if (_componentContainer) _componentContainer->visit(delta);
}

// ---- actions

void Node::setActionManager(ActionManager* actionManager)
{
    if (!actionManager || actionManager == _actionManager) return;
    stopAllActions();
    _actionManager = actionManager;
}

Action* Node::runAction(Action* action)
{
    _actionManager->addAction(action, this, !_running);
    return action;
}

void Node::stopAllActions() { _actionManager->removeAllActionsFromTarget(this); }

void Node::stopAction(Action* action) { _actionManager->removeAction(action); }

void Node::stopActionByTag(int tag) { _actionManager->removeActionByTag(tag, this); }

Action* Node::getActionByTag(int tag) const { return _actionManager->getActionByTag(tag, this); }

std::ptrdiff_t Node::getNumberOfRunningActions() const
{
    return _actionManager->getNumberOfRunningActionsInTarget(this);
}

// ---- events

void Node::setEventDispatcher(EventDispatcher* dispatcher)
{
    if (!dispatcher || dispatcher == _eventDispatcher) return;
    _eventDispatcher->removeEventListenersForTarget(this);
    _eventDispatcher = dispatcher;
}

// ---- components

Component* Node::getComponent(const std::string& name) const
{
    return _componentContainer ? _componentContainer->get(name) : nullptr;
}

bool Node::addComponent(Component* component)
{
    if (!_componentContainer) _componentContainer = std::make_unique<ComponentContainer>(this);
    return _componentContainer->add(component);
}

bool Node::removeComponent(const std::string& name) { return _componentContainer && _componentContainer->remove(name); }

void Node::removeAllComponents()
{
    if (_componentContainer) _componentContainer->removeAll();
}

}
