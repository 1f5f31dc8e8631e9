#include "engine/2d/transition/TransitionMoves.h"

#include "engine/scene/action/ActionCamera.h"
#include "engine/scene/action/ActionEase.h"
#include "engine/scene/action/ActionInstant.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/action/PropertyAction.h"
#include "engine/scene/action/Sequence.h"
#include "engine/scene/node/LayerColor.h"

namespace cc {

namespace {

constexpr float tiny = 0.001f;   // a scale of 0 could not be scaled up again

}

ActionInterval* TransitionFromSide::easeActionWithAction(ActionInterval* action) { return EaseOut::create(action, 2); }

Vec2 TransitionFromSide::outside() const
{
    return {side().x * getContentSize().width, side().y * getContentSize().height};
}

ActionInterval* TransitionMoveInL::action() { return MoveTo::create(_duration, Vec2::ZERO); }

void TransitionMoveInL::start()
{
    _inScene->setPosition(outside());
    run(_inScene, easeActionWithAction(action()));
}

ActionInterval* TransitionSlideInL::action() { return MoveBy::create(_duration, -outside()); }

void TransitionSlideInL::start()
{
    _inScene->setPosition(outside());
    run(_inScene, easeActionWithAction(action()));
    run(_outScene, easeActionWithAction(action()));
}

ActionInterval* TransitionShrinkGrow::easeActionWithAction(ActionInterval* action)
{
    return EaseOut::create(action, 2);
}

void TransitionShrinkGrow::start()
{
    const float aside = getContentSize().width / 6;
    const auto go = [&](float scale, float x) {
        return easeActionWithAction(
            Spawn::create(ScaleTo::create(_duration, scale), MoveTo::create(_duration, {x, 0})));
    };
    _inScene->setScale(tiny);
    _inScene->setPositionX(-aside);
    run(_inScene, go(1, 0));
    run(_outScene, go(tiny, aside));
}

void TransitionRotoZoom::start()
{
    const float half = _duration / 2;
    auto* away = Spawn::create(ScaleTo::create(half, tiny), RotateBy::create(half, 720));
    auto* in = Spawn::create(ScaleTo::create(half, 1), RotateBy::create(half, -720));
    _inScene->setScale(tiny);
    run(_outScene, away);
    run(_inScene, Sequence::create(DelayTime::create(half), in));
}

void TransitionJumpZoom::start()
{
    const float quarter = _duration / 4, width = getContentSize().width;
    auto* hop = JumpBy::create(quarter, {-width, 0}, width / 4, 2);
    _inScene->setScale(0.5f);
    _inScene->setPositionX(width);
    run(_outScene, Sequence::create(ScaleTo::create(quarter, 0.5f), hop));
    run(_inScene, Sequence::create(DelayTime::create(2 * quarter), hop->clone(), ScaleTo::create(quarter, 1)));
}

bool TransitionSceneOriented::initWithDuration(float duration, Scene* scene, Orientation orientation)
{
    _orientation = orientation;
    return TransitionScene::initWithDuration(duration, scene);
}

void TransitionSceneOriented::flip(float axis, bool zooms)
{
    const float half = _duration / 2, quarterTurn = _orientation == Orientation::leftOrTop ? 90 : -90;
    const auto turn = [&](float from, float scale) -> ActionInterval* {
        auto* orbit = OrbitCamera::create(half, 1, 0, from, quarterTurn, axis, 0);
        if (!zooms) return orbit;
        return Spawn::create(orbit, ScaleTo::create(half, scale, scale));
    };
    _shown = {_outScene};
    if (zooms) _inScene->setScale(0.5f);
    // Flat enough that no side of a turned scene reaches the camera.
    for (Scene* scene : {_outScene.get(), _inScene.get()}) scene->setScaleZ(0.5f);
    run(_outScene, turn(0, 0.5f));
    run(_inScene, Sequence::create(
                      DelayTime::create(half), CallFunc::create([this] { hideOutShowIn(); }), turn(-quarterTurn, 1)));
}

bool TransitionFade::initWithDuration(float duration, Scene* scene, const Color3B& color)
{
    _color = color;
    return TransitionScene::initWithDuration(duration, scene);
}

void TransitionFade::start()
{
    const float half = _duration / 2;
    auto* layer = LayerColor::create(Color4B(_color.r, _color.g, _color.b, 0));
    addChild(layer);
    _shown = {_outScene};
    run(layer,
        Sequence::create(FadeIn::create(half), CallFunc::create([this] { hideOutShowIn(); }), FadeOut::create(half)));
}

}
