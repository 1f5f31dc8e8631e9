#include "engine/scene/director/SceneStack.h"

#include "engine/base/Complaint.h"
#include "engine/scene/director/TransitionScene.h"
#include "engine/scene/event/EventDispatcher.h"

#include <algorithm>

namespace cc {

namespace {

void end(Scene* scene)
{
    if (scene->isRunning()) scene->onExit();
    scene->cleanup();
}

/// The scene that will be running after all transitions.
const Scene* destinationOf(const Scene* scene)
{
    const auto* transition = dynamic_cast<const TransitionScene*>(scene);
    return transition && transition->getNewScene() ? destinationOf(transition->getNewScene()) : scene;
}

/// Whether the next scene is a transition that calls the exit functions of the running scene. It does so only for its
/// old scene, not for a scene that was pushed over it later.
bool makesExitCalls(const Scene* next, const Scene* running)
{
    const auto* transition = dynamic_cast<const TransitionScene*>(next);
    return transition ? transition->leadsFrom(running) : next->isTransition();
}

}

bool SceneStack::isCleanupSent() const { return _next ? _running && !willRunAgain() : _isLastGone; }

void SceneStack::push(Scene* scene)
{
    if (!scene) return log("Director: there is no scene to push");
    request([this, scene = RefPtr(scene)] {
        _scenes.pushBack(scene);
        _next = scene;
    });
}

void SceneStack::replace(Scene* scene)
{
    if (!scene) return log("Director: there is no scene to replace the running one with");
    request([this, scene = RefPtr(scene)] {
        if (isPending(scene)) return;
        _interruptions = _running && _running->isTransition() ? _interruptions + 1 : 0;
        if (_interruptions == 5)   // a few are normal: for example, a loading scene may have nothing to load
            complain("Director: replaceScene interrupts one transition after the other: call it only once");
        replaceTop(scene);
        if (scene == _running && !willRunAgain())
            complain("Director: replaceScene got the running scene, which loses its timers and actions; "
                     "to play again, create a new scene");
    });
}

void SceneStack::pop()
{
    request([this] { shrinkTo(int(_scenes.size()) - 1); });
}

void SceneStack::popToLevel(int level)
{
    request([=, this] { shrinkTo(level); });
}

void SceneStack::switchToNext()
{
    if (_isChanging) return;   // an event handler runs a frame during a change
    _isChanging = true;
    auto* transition = dynamic_cast<TransitionScene*>(_running.get());
    Scene* newScene = transition && !_next ? transition->handOver() : nullptr;
    if (newScene) replaceTop(newScene);
    if (_next) startNext();
    carryOutRequests();
}

void SceneStack::clear()
{
    _isChanging = true;
    for (Scene* scene : std::exchange(_scenes, {}))
        if (scene != _running) end(scene);
    if (_running) end(_running);
    *this = {};
}

/// Whether the game is already switching to this scene. Then the request is ignored: for example, two enemies may hit
/// the player in the same frame.
bool SceneStack::isPending(const Scene* scene) const
{
    const Scene* coming = _next || !_running || !_running->isTransition() ? _next : _running;
    return coming && destinationOf(coming) == destinationOf(scene);
}

void SceneStack::request(std::function<void()> change)
{
    _requests.push_back(std::move(change));
    if (_isChanging) return;
    _isChanging = true;
    carryOutRequests();
}

void SceneStack::carryOutRequests()
{
    while (!_requests.empty()) {
        _requests.front()();
        _requests.pop_front();
    }
    _isChanging = false;
}

void SceneStack::replaceTop(Scene* scene)
{
    const RefPtr<Scene> former = _scenes.empty() ? nullptr : _scenes.back();
    if (former) _scenes.erase(_scenes.size() - 1);
    _scenes.pushBack(scene);
    _next = scene;
    if (former) endUnlessNeeded(former);
}

void SceneStack::shrinkTo(int level)
{
    if (level < 0) return log("Director: no scene to go back to");
    if (level == 0) _isOver = true;
    if (level == 0 || level >= _scenes.size()) return;
    Vector<Scene*> gone;
    while (_scenes.size() > level) {
        gone.pushBack(_scenes.back());
        _scenes.erase(_scenes.size() - 1);
    }
    _next = _scenes.back() == _running ? nullptr : _scenes.back();
    for (Scene* scene : gone) endUnlessNeeded(scene);
}

/// Ends the running scene, and starts the next one.
void SceneStack::startNext()
{
    const RefPtr<Scene> next = std::exchange(_next, nullptr);
    _isLastGone = _running && !willRunAgain();
    if (_running && !makesExitCalls(next, _running)) {
        // Games disable all events, so that a second tap does nothing, and rely on the transition to enable them again.
        if (_running->isTransition()) _running->getEventDispatcher()->setEnabled(true);
        _running->onExitTransitionDidStart();
        _running->onExit();
        if (_isLastGone) _running->cleanup();
    }
    _running = next;
    if (_running->isRunning()) return;   // a transition has already started it
    _running->onEnter();
    _running->onEnterTransitionDidFinish();
}

/// Ends a scene that was removed from the stack, unless another scene is a transition to it. The running scene ends
/// later, when the next one starts.
void SceneStack::endUnlessNeeded(Scene* scene)
{
    const auto leadsThere = [&](const Scene* other) { return destinationOf(other) == destinationOf(scene); };
    if (!leadsThere(_running) && std::none_of(_scenes.begin(), _scenes.end(), leadsThere)) end(scene);
}

bool SceneStack::willRunAgain() const
{
    const bool waits = _scenes.contains(_running) && _scenes.getIndex(_running) < _scenes.size() - 1;
    const auto leadsThere = [this](Scene* scene) { return scene != _running && destinationOf(scene) == _running; };
    return waits || std::any_of(_scenes.begin(), _scenes.end(), leadsThere);
}

}
