#include "engine/director/SceneStack.h"

#include "engine/2d/transition/TransitionScene.h"
#include "engine/base/Log.h"

namespace cc {

namespace {

void end(Scene* scene)
{
    if (scene->isRunning()) scene->onExit();
    scene->cleanup();
}

/// A transition makes the exit calls of the scene before it, but not of one that was pushed over it later.
bool makesExitCalls(const Scene* next, const Scene* running)
{
    const auto* transition = dynamic_cast<const TransitionScene*>(next);
    return transition ? transition->leadsFrom(running) : next->isTransition();
}

}

void SceneStack::push(Scene* scene)
{
    if (!scene) return log("Director: there is no scene to push");
    _scenes.pushBack(scene);
    _next = scene;
    _sendCleanup = _running && !isRunningSceneBelowTop();   // only if it was replaced or popped in this same frame
}

void SceneStack::replace(Scene* scene)
{
    if (!scene) return log("Director: there is no scene to replace the running one with");
    if (scene == _next) return;
    if (auto waiting = std::exchange(_next, nullptr); waiting && waiting != _running) end(waiting);
    if (!_scenes.empty()) _scenes.erase(_scenes.size() - 1);
    push(scene);
    _sendCleanup = !isRunningSceneBelowTop();
}

void SceneStack::popToLevel(int level)
{
    while (_scenes.size() > level) {
        const RefPtr<Scene> scene = _scenes.back();
        _scenes.erase(_scenes.size() - 1);
        if (scene != _running) end(scene);   // the running one ends when the next begins
    }
    _sendCleanup = !isRunningSceneBelowTop();
    if (_scenes.empty() || _scenes.back() == _running) _next = nullptr;
    else _next = _scenes.back();
}

void SceneStack::switchToNext()
{
    if (auto* transition = dynamic_cast<TransitionScene*>(_running.get()); transition && !_next)
        if (Scene* scene = transition->handOver()) replace(scene);
    if (!_next) return;
    const RefPtr<Scene> next = std::exchange(_next, nullptr);
    if (_running && !makesExitCalls(next, _running)) {
        _running->onExitTransitionDidStart();
        _running->onExit();
        if (_sendCleanup) _running->cleanup();
    }
    _running = next;
    if (_running->isRunning()) return;   // a transition led to it
    _running->onEnter();
    _running->onEnterTransitionDidFinish();
}

void SceneStack::clear()
{
    for (Scene* scene : std::exchange(_scenes, {}))
        if (scene != _running) end(scene);
    if (_running) end(_running);
    *this = {};
}

bool SceneStack::isRunningSceneBelowTop() const
{
    return _scenes.contains(_running) && _scenes.getIndex(_running) < _scenes.size() - 1;
}

}
