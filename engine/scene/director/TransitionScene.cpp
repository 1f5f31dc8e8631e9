#include "engine/scene/director/TransitionScene.h"

#include "engine/base/Log.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/action/Shake3D.h"
#include "engine/scene/director/Director.h"

namespace cc {

bool TransitionScene::initWithDuration(float duration, Scene* scene)
{
    Scene* running = Director::getInstance()->getRunningScene();
    const auto* transition = dynamic_cast<TransitionScene*>(running);
    const bool isThere = scene == running || (transition && scene == transition->_inScene);
    if (!scene || isThere || isRunning() || isWithin(this, scene) || isWithin(this, running)) {
        log("A transition needs another scene to lead to, before it starts");
        return false;
    }
    _duration = duration;
    _inScene = scene;
    _outScene = running ? running : Scene::create();
    _shown = {_outScene, _inScene};
    return Scene::init();
}

/// Whether `other` is the scene, or a transition from it or to it.
bool TransitionScene::isWithin(const Scene* scene, const Scene* other)
{
    if (scene == other) return true;
    const auto* transition = dynamic_cast<const TransitionScene*>(other);
    return transition && (isWithin(scene, transition->_inScene) || isWithin(scene, transition->_outScene));
}

void TransitionScene::finish()
{
    if (!_isLeading || _isFinished) return;
    showOnlyNewScene();
    scheduleOnce(selector(&TransitionScene::offerNewScene), 0);
}

void TransitionScene::hideOutShowIn()
{
    if (_inScene) _shown = {_inScene};
}

Scene* TransitionScene::handOver()
{
    _isHandedOver = _isOffered && _inScene;
    return _isHandedOver ? _inScene.get() : nullptr;
}

void TransitionScene::onEnter()
{
    Scene::onEnter();
    // Do nothing without scenes, as the child of another node, or after a handler has removed the transition.
    if (!_inScene || getParent() || !isRunning() || _isLeading) return;
    _isLeading = true;
    _isHandedOver = false;   // the transition may be used a second time
    auto* cutShort = dynamic_cast<TransitionScene*>(_outScene.get());
    // This transition leads back to a scene that an unfinished one still shows.
    if (cutShort && isWithin(_inScene, cutShort)) cutShort->leaveOldScene();
    if (_isFinished) {   // another scene was pushed on top, and was popped again
        _inScene->onEnter();
        _isOffered = true;
        return;
    }
    _isOldSceneGone = _outScene->isRunning() && Director::getInstance()->isSendCleanupToScene();
    if (_outScene->isRunning()) _outScene->onExitTransitionDidStart();
    _outScene->silence();
    _inScene->onEnter();
    if (cutShort) cutShort->stopInterruptedScenes();
    for (Scene* scene : {_outScene.get(), _inScene.get()}) {
        const Vec2 position = Shake3D::getOwnPosition(*scene), scale = Shake3D::getOwnScale(*scene);
        _poses.push_back({scene, position, scale, scene->getScaleZ(), scene->getRotation(), scene == _outScene});
    }
    start();
    scheduleOnce(selector(&TransitionScene::timeIsUp), _duration);   // a timer, because scripts may stop the actions
}

void TransitionScene::onExit()
{
    Scene::onExit();
    if (!_isLeading) return;
    _isLeading = false;
    showOnlyNewScene();
    if (_outScene->isRunning()) _outScene->onExit();
    if (_isHandedOver) return _inScene->onEnterTransitionDidFinish();
    stopNewScene();   // another scene has interrupted the transition
    // At once, because the transition may stay below other scenes for long, but won't show the old scene again.
    endOldScene();
}

void TransitionScene::cleanup()
{
    Scene::cleanup();
    if (!_inScene || getParent()) return;
    endOldScene();
    // A running scene is cleaned up later, by the Director.
    if (!_isHandedOver && !_inScene->isRunning()) _inScene->cleanup();
}

void TransitionScene::silence()
{
    Scene::silence();
    if (_inScene) _inScene->silence();
}

void TransitionScene::draw(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    if (!_isLeading) return;   // as a child, the transition may be part of a scene that it would draw
    for (Node* node : _shown) {
        renderer->pushGroup({});   // in a group, so that global Z orders don't mix the nodes of both scenes
        node->visit(renderer, transform, transformUpdated);
        renderer->popGroup();
    }
}

void TransitionScene::run(Node* node, Action* action)
{
    _actions.pushBack(action);
    for (Pose& pose : _poses) pose.comesBack |= pose.scene == node;
    // Sets the initial state, because this frame is drawn before the action's first step.
    node->runAction(action)->update(0);
}

void TransitionScene::showOnlyNewScene()
{
    _isFinished = true;
    restoreScenes();
    removeAllChildren();
    hideOutShowIn();
}

void TransitionScene::leaveOldScene()
{
    showOnlyNewScene();
    if (_outScene->isRunning()) _outScene->onExit();
    endOldScene();
    _outScene = Scene::create();
}

/// Called when this transition is interrupted. If it has interrupted another one itself, the scenes of that one exit, but
/// are still drawn. If they kept running, a scene that requests the next one in every frame would never end.
void TransitionScene::stopInterruptedScenes()
{
    auto* interrupted = dynamic_cast<TransitionScene*>(_outScene.get());
    if (!interrupted || !interrupted->_isLeading) return;
    Scene* oldScene = interrupted->_outScene;
    // A transition would no longer draw its scenes, which have exited already.
    if (oldScene->isRunning() && !oldScene->isTransition()) oldScene->onExit();
    interrupted->stopNewScene();
}

void TransitionScene::stopNewScene()
{
    if (!_inScene->isRunning()) return;
    _inScene->onExitTransitionDidStart();
    _inScene->onExit();
}

void TransitionScene::endOldScene()
{
    if (!_isOldSceneGone) return;
    _isOldSceneGone = false;
    _outScene->cleanup();
}

void TransitionScene::restoreScenes()
{
    for (Action* action : std::exchange(_actions, {}))
        // Stop it through its node, because a scene may have its own action manager.
        if (Node* node = action->getTarget()) node->stopAction(action);
    for (auto& [scene, position, scale, scaleZ, rotation, comesBack] : std::exchange(_poses, {})) {
        if (!comesBack) continue;
        Shake3D::setOwnPosition(*scene, position);
        Shake3D::setOwnScale(*scene, scale);
        scene->setScaleZ(scaleZ);
        scene->setRotation(rotation);
        scene->setAdditionalTransform(nullptr);
    }
}

}
