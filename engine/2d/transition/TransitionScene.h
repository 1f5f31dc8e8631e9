#pragma once

#include "engine/2d/node/Scene.h"
#include "engine/action/Action.h"

namespace cc {

/// Leads from the running scene to another one. It is a scene itself: while it runs it draws both. Players wait that long,
/// but what happens in the new scene is heard there. That scene enters with it, and the old one leaves with it.
class TransitionScene : public Scene {
public:
    /// Null without another scene to lead to.
    static TransitionScene* create(float duration, Scene* scene) { return make<TransitionScene>(duration, scene); }
    bool initWithDuration(float duration, Scene* scene);
    Scene* getNewScene() const { return _inScene; }

    void finish();          // now: the new scene runs alone from the next frame on
    void hideOutShowIn();   // draws only the new scene

    /// Then it makes the exit calls of that scene itself.
    bool leadsFrom(const Scene* scene) const { return scene == _outScene && !_isFinished; }
    /// The Director asks between two frames, unless somebody has asked it for another scene: the new scene when it is
    /// time for it to run alone, and null before.
    Scene* handOver();

    bool isTransition() const override { return _inScene; }
    void onEnter() override;
    void onExit() override;
    void cleanup() override;
    void silence() override;
    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

protected:
    template<class T, class... A> static T* make(const A&... a)
    {
        return cc::create<T>([&](T& transition) { return transition.initWithDuration(a...); });
    }

    /// Sets in motion what leads from one scene to the other, within the duration.
    virtual void start() {}
    void run(Node* node, Action* action);   // no longer than the transition

    float _duration = 0;
    RefPtr<Scene> _inScene, _outScene;
    Vector<Node*> _shown;   // what is drawn below the children, the lowest first

private:
    /// How a scene stood at first.
    struct Pose {
        Scene* scene;
        Vec2 position, scale;
        float scaleZ, rotation;
        bool comesBack;   // to it: the old scene, and one that the transition itself has moved
    };
    bool isPartOf(const Scene* other) const;
    void timeIsUp(float) { finish(); }
    void showOnlyNewScene();
    void offerNewScene(float) { _isOffered = true; }
    void leaveOldScene();
    void endOldScene();
    void restoreScenes();

    std::vector<Pose> _poses;
    Vector<Action*> _actions;
    bool _isLeading = false;        // on the stage, and not as somebody's child
    bool _isFinished = false;       // only the new scene is shown
    bool _isOffered = false;        // a frame later
    bool _isHandedOver = false;     // the Director has taken it
    bool _isOldSceneGone = false;   // and must be cleaned up; or else it will come back
};

/// A transition whose action can run at an uneven pace.
class TransitionEaseScene {
public:
    virtual ~TransitionEaseScene() = default;
    virtual ActionInterval* easeActionWithAction(ActionInterval* action) = 0;
};

}
