#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/scene/director/TransitionScene.h"

namespace cc {

// Transitions that move, turn or scale the scenes themselves.

/// Base class of transitions in which the new scene comes in from one side.
class TransitionFromSide : public TransitionScene, public TransitionEaseScene {
public:
    virtual ActionInterval* action() = 0;   // the movement of each scene that moves
    ActionInterval* easeActionWithAction(ActionInterval* action) override;

protected:
    virtual Vec2 side() const { return {-1, 0}; }
    Vec2 outside() const;   // initial position of the new scene
};

/// The new scene moves over the old one.
class TransitionMoveInL : public TransitionFromSide {
public:
    static TransitionMoveInL* create(float duration, Scene* scene) { return make<TransitionMoveInL>(duration, scene); }
    ActionInterval* action() override;

protected:
    void start() override;
};

/// The new scene pushes the old one out.
class TransitionSlideInL : public TransitionFromSide {
public:
    static TransitionSlideInL* create(float duration, Scene* scene)
    {
        return make<TransitionSlideInL>(duration, scene);
    }
    ActionInterval* action() override;

protected:
    void start() override;
};

template<class Transition, int x, int y> class From : public Transition {
public:
    static From* create(float duration, Scene* scene) { return TransitionScene::make<From>(duration, scene); }

protected:
    Vec2 side() const override { return {x, y}; }
};
using TransitionMoveInR = From<TransitionMoveInL, 1, 0>;
using TransitionMoveInT = From<TransitionMoveInL, 0, 1>;
using TransitionMoveInB = From<TransitionMoveInL, 0, -1>;
using TransitionSlideInR = From<TransitionSlideInL, 1, 0>;
using TransitionSlideInT = From<TransitionSlideInL, 0, 1>;
using TransitionSlideInB = From<TransitionSlideInL, 0, -1>;

/// The old scene shrinks while the new one grows beside it.
class TransitionShrinkGrow : public TransitionScene, public TransitionEaseScene {
public:
    static TransitionShrinkGrow* create(float duration, Scene* scene)
    {
        return make<TransitionShrinkGrow>(duration, scene);
    }
    ActionInterval* easeActionWithAction(ActionInterval* action) override;

protected:
    void start() override;
};

/// The old scene spins away, then the new one spins in.
class TransitionRotoZoom : public TransitionScene {
public:
    static TransitionRotoZoom* create(float duration, Scene* scene)
    {
        return make<TransitionRotoZoom>(duration, scene);
    }

protected:
    void start() override;
};

/// The old scene shrinks and hops out, then the new one hops in and grows.
class TransitionJumpZoom : public TransitionScene {
public:
    static TransitionJumpZoom* create(float duration, Scene* scene)
    {
        return make<TransitionJumpZoom>(duration, scene);
    }

protected:
    void start() override;
};

/// Base class of transitions with a direction: from the left or the top, or from the opposite side.
class TransitionSceneOriented : public TransitionScene {
public:
    enum class Orientation { leftOrTop, rightOrBottom };   // any other number means rightOrBottom

    static TransitionSceneOriented* create(float duration, Scene* scene, Orientation orientation)
    {
        return make<TransitionSceneOriented>(duration, scene, orientation);
    }
    bool initWithDuration(float duration, Scene* scene, Orientation orientation);

protected:
    /// Turns the old scene away around an axis, and then the new scene in. `axis` is an angle in degrees; 0 is
    /// vertical.
    void flip(float axis, bool zooms);

    Orientation _orientation = Orientation::leftOrTop;
};

template<int axis, bool zooms> class Flipping : public TransitionSceneOriented {
public:
    static Flipping* create(float duration, Scene* scene, Orientation orientation = Orientation::leftOrTop)
    {
        return make<Flipping>(duration, scene, orientation);
    }

protected:
    void start() override { flip(axis, zooms); }
};
using TransitionFlipX = Flipping<0, false>;
using TransitionFlipY = Flipping<90, false>;
using TransitionFlipAngular = Flipping<45, false>;
using TransitionZoomFlipX = Flipping<0, true>;
using TransitionZoomFlipY = Flipping<90, true>;
using TransitionZoomFlipAngular = Flipping<45, true>;

/// The old scene fades into a colour, and the new one out of it.
class TransitionFade : public TransitionScene {
public:
    static TransitionFade* create(float duration, Scene* scene, const Color3B& color = Color3B::BLACK)
    {
        return make<TransitionFade>(duration, scene, color);
    }
    bool initWithDuration(float duration, Scene* scene, const Color3B& color);

protected:
    void start() override;

private:
    Color3B _color;
};

}
