#pragma once

#include "engine/scene/action/Action.h"
#include "engine/scene/node/Scene.h"

namespace cc {

/// Replaces the running scene by another one. Derived classes animate this. A transition is a scene itself that draws
/// both scenes. The new scene enters when the transition starts, and the old one exits when it ends. Meanwhile, all
/// input of the player is ignored, but the new scene gets the game's own events.
class TransitionScene : public Scene {
public:
    /// Null if `scene` is null or already running.
    static TransitionScene* create(float duration, Scene* scene) { return make<TransitionScene>(duration, scene); }
    bool initWithDuration(float duration, Scene* scene);
    Scene* getNewScene() const { return _inScene; }

    void finish();          // ends the transition early: from the next frame on, the new scene runs alone
    void hideOutShowIn();   // draws only the new scene

    /// Whether `scene` is the old scene of this transition. If so, the transition calls the scene's exit functions
    /// itself.
    bool leadsFrom(const Scene* scene) const { return scene == _outScene && !_isFinished; }
    /// The new scene as soon as it may run alone; null before. The Director calls this between two frames, unless
    /// another scene was requested.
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

    /// Starts the actions that lead from the old scene to the new one. They end within `_duration`.
    virtual void start() {}
    void run(Node* node, Action* action);   // runs the action until the transition ends at the latest

    float _duration = 0;
    RefPtr<Scene> _inScene, _outScene;
    Vector<Node*> _shown;   // drawn below the children, from back to front

private:
    /// The transform of a scene before the transition.
    struct Pose {
        Scene* scene;
        Vec2 position, scale;
        float scaleZ, rotation;
        bool comesBack;   // restored at the end: true for the old scene, and for scenes that the transition moves
    };
    static bool isWithin(const Scene* scene, const Scene* other);
    void timeIsUp(float) { finish(); }
    void showOnlyNewScene();
    void offerNewScene(float) { _isOffered = true; }
    void leaveOldScene();
    void stopInterruptedScenes();
    void stopNewScene();
    void endOldScene();
    void restoreScenes();

    std::vector<Pose> _poses;
    Vector<Action*> _actions;
    bool _isLeading = false;        // runs as a scene, not as the child of another node
    bool _isFinished = false;       // only the new scene is shown
    bool _isOffered = false;        // one frame after _isFinished: the Director may take the new scene
    bool _isHandedOver = false;     // the Director has taken the new scene
    bool _isOldSceneGone = false;   // the old scene won't be shown again, and needs a cleanup
};

/// Interface of transitions whose actions can have another easing.
class TransitionEaseScene {
public:
    virtual ~TransitionEaseScene() = default;
    virtual ActionInterval* easeActionWithAction(ActionInterval* action) = 0;
};

}
