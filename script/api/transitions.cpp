#include "engine/2d/transition/TransitionEffects.h"
#include "engine/2d/transition/TransitionMoves.h"
#include "engine/scene/action/Action.h"
#include "script/api/common.h"

namespace script {

using namespace cc;

namespace {

using Orientation = TransitionSceneOriented::Orientation;

/// Returns nothing if the transition has no easing of its own.
std::optional<ActionInterval*> easeAction(TransitionScene& self, ActionInterval* action)
{
    auto* ease = dynamic_cast<TransitionEaseScene*>(&self);
    return ease ? std::optional(ease->easeActionWithAction(action)) : std::nullopt;
}

}

const Classes transitions = {
    CLASS(TransitionScene, Scene, PLAIN(create, finish, hideOutShowIn)),
    CLASS(TransitionEaseScene, void, {"easeActionWithAction", calls<easeAction>}),

    CLASS(TransitionMoveInL, TransitionScene, PLAIN(create, action, easeActionWithAction)),
    CLASS(TransitionMoveInR, TransitionMoveInL, PLAIN(create)),
    CLASS(TransitionMoveInT, TransitionMoveInL, PLAIN(create)),
    CLASS(TransitionMoveInB, TransitionMoveInL, PLAIN(create)),
    CLASS(TransitionSlideInL, TransitionScene, PLAIN(create, action, easeActionWithAction)),
    CLASS(TransitionSlideInR, TransitionSlideInL, PLAIN(create, action)),
    CLASS(TransitionSlideInT, TransitionSlideInL, PLAIN(create, action)),
    CLASS(TransitionSlideInB, TransitionSlideInL, PLAIN(create, action)),
    CLASS(TransitionShrinkGrow, TransitionScene, PLAIN(create, easeActionWithAction)),
    CLASS(TransitionRotoZoom, TransitionScene, PLAIN(create)),
    CLASS(TransitionJumpZoom, TransitionScene, PLAIN(create)),
    CLASS(TransitionFade, TransitionScene, STATIC(create, with<float, Scene*, Color3B>, with<float, Scene*>)),

    CLASS(TransitionSceneOriented, TransitionScene, PLAIN(create)),
    CLASS(TransitionFlipX, TransitionSceneOriented,
        STATIC(create, with<float, Scene*, Orientation>, with<float, Scene*>)),
    CLASS(TransitionFlipY, TransitionSceneOriented,
        STATIC(create, with<float, Scene*, Orientation>, with<float, Scene*>)),
    CLASS(TransitionFlipAngular, TransitionSceneOriented,
        STATIC(create, with<float, Scene*, Orientation>, with<float, Scene*>)),
    CLASS(TransitionZoomFlipX, TransitionSceneOriented,
        STATIC(create, with<float, Scene*, Orientation>, with<float, Scene*>)),
    CLASS(TransitionZoomFlipY, TransitionSceneOriented,
        STATIC(create, with<float, Scene*, Orientation>, with<float, Scene*>)),
    CLASS(TransitionZoomFlipAngular, TransitionSceneOriented,
        STATIC(create, with<float, Scene*, Orientation>, with<float, Scene*>)),

    CLASS(TransitionTurnOffTiles, TransitionScene, PLAIN(create, easeActionWithAction)),
    CLASS(TransitionSplitCols, TransitionScene, PLAIN(create, action, easeActionWithAction)),
    CLASS(TransitionSplitRows, TransitionSplitCols, PLAIN(create)),
    CLASS(TransitionFadeTR, TransitionScene, PLAIN(create, actionWithSize, easeActionWithAction)),
    CLASS(TransitionFadeBL, TransitionFadeTR, PLAIN(create)),
    CLASS(TransitionFadeUp, TransitionFadeTR, PLAIN(create)),
    CLASS(TransitionFadeDown, TransitionFadeTR, PLAIN(create)),
    CLASS(
        TransitionPageTurn, TransitionScene, PLAIN(create, initWithDuration, actionWithSize), {"new", calls<made<T>>}),

    CLASS(TransitionCrossFade, TransitionScene, PLAIN(create)),
    CLASS(TransitionProgress, TransitionScene, PLAIN(create)),
    CLASS(TransitionProgressRadialCCW, TransitionProgress, PLAIN(create)),
    CLASS(TransitionProgressRadialCW, TransitionProgress, PLAIN(create)),
    CLASS(TransitionProgressHorizontal, TransitionProgress, PLAIN(create)),
    CLASS(TransitionProgressVertical, TransitionProgress, PLAIN(create)),
    CLASS(TransitionProgressInOut, TransitionProgress, PLAIN(create)),
    CLASS(TransitionProgressOutIn, TransitionProgress, PLAIN(create)),
};

}
