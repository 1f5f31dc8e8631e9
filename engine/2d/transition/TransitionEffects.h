#pragma once

#include "engine/2d/grid/TileEffects.h"
#include "engine/scene/director/TransitionScene.h"

namespace cc {

class Sprite;

// Transitions that remove the old scene in pieces or fade it out, and so uncover the new one.

/// Base class of transitions that distort a scene with a grid effect.
class TransitionGrid : public TransitionScene {
protected:
    void bend(Scene* scene, ActionInterval* effect);   // runs the effect on a scene, which is drawn above the other one
    Size gridSize() const;                             // number of columns and rows, for roughly square cells
};

/// Base class of transitions that break the old scene into tiles.
class TransitionTiles : public TransitionGrid, public TransitionEaseScene {
public:
    ActionInterval* easeActionWithAction(ActionInterval* action) override { return action; }

protected:
    void start() override { bend(_outScene, easeActionWithAction(effect())); }
    virtual ActionInterval* effect() = 0;
};

class TransitionTurnOffTiles : public TransitionTiles {
public:
    static TransitionTurnOffTiles* create(float duration, Scene* scene)
    {
        return make<TransitionTurnOffTiles>(duration, scene);
    }

protected:
    ActionInterval* effect() override { return TurnOffTiles::create(_duration, gridSize()); }
};

class TransitionSplitCols : public TransitionTiles {
public:
    static TransitionSplitCols* create(float duration, Scene* scene)
    {
        return make<TransitionSplitCols>(duration, scene);
    }
    virtual ActionInterval* action() { return SplitCols::create(_duration, 3); }

protected:
    ActionInterval* effect() override { return action(); }
};

class TransitionSplitRows : public TransitionSplitCols {
public:
    static TransitionSplitRows* create(float duration, Scene* scene)
    {
        return make<TransitionSplitRows>(duration, scene);
    }
    ActionInterval* action() override { return SplitRows::create(_duration, 3); }
};

class TransitionFadeTR : public TransitionTiles {
public:
    static TransitionFadeTR* create(float duration, Scene* scene) { return make<TransitionFadeTR>(duration, scene); }
    virtual ActionInterval* actionWithSize(const Size& size) { return FadeOutTRTiles::create(_duration, size); }

protected:
    ActionInterval* effect() override { return actionWithSize(gridSize()); }
};

template<class Effect> class FadingTiles : public TransitionFadeTR {
public:
    static FadingTiles* create(float duration, Scene* scene) { return make<FadingTiles>(duration, scene); }
    ActionInterval* actionWithSize(const Size& size) override { return Effect::create(_duration, size); }
};
using TransitionFadeBL = FadingTiles<FadeOutBLTiles>;
using TransitionFadeUp = FadingTiles<FadeOutUpTiles>;
using TransitionFadeDown = FadingTiles<FadeOutDownTiles>;

/// Turns the old scene over like a page. If `backwards` is true, the new scene is turned back over the old one instead.
class TransitionPageTurn : public TransitionGrid {
public:
    static TransitionPageTurn* create(float duration, Scene* scene, bool backwards)
    {
        return make<TransitionPageTurn>(duration, scene, backwards);
    }
    bool initWithDuration(float duration, Scene* scene, bool backwards);
    ActionInterval* actionWithSize(const Size& size);

protected:
    void start() override;

private:
    bool _backwards = false;
};

/// Base class of transitions that show a picture of the old scene above the new one.
class TransitionPicture : public TransitionScene {
protected:
    Sprite* takePicture();   // draws the old scene into a texture
    /// Covers the window with the picture, and runs the action on it.
    void show(Node* picture, FiniteTimeAction* action);
};

class TransitionCrossFade : public TransitionPicture {
public:
    static TransitionCrossFade* create(float duration, Scene* scene)
    {
        return make<TransitionCrossFade>(duration, scene);
    }

protected:
    void start() override;
};

/// Uncovers the new scene counter-clockwise, like the hand of a clock that runs backwards.
class TransitionProgress : public TransitionPicture {
public:
    static TransitionProgress* create(float duration, Scene* scene)
    {
        return make<TransitionProgress>(duration, scene);
    }

    enum Pattern { radialCCW, radialCW, horizontal, vertical, inOut, outIn };

protected:
    void start() override { wipe(radialCCW); }
    void wipe(Pattern pattern);
};

/// Uncovers the new scene in the direction of its name. InOut begins in the centre of the window, OutIn at the edges.
template<TransitionProgress::Pattern pattern> class Progress : public TransitionProgress {
public:
    static Progress* create(float duration, Scene* scene) { return make<Progress>(duration, scene); }

protected:
    void start() override { wipe(pattern); }
};
using TransitionProgressRadialCCW = Progress<TransitionProgress::radialCCW>;
using TransitionProgressRadialCW = Progress<TransitionProgress::radialCW>;
using TransitionProgressHorizontal = Progress<TransitionProgress::horizontal>;
using TransitionProgressVertical = Progress<TransitionProgress::vertical>;
using TransitionProgressInOut = Progress<TransitionProgress::inOut>;
using TransitionProgressOutIn = Progress<TransitionProgress::outIn>;

}
