#pragma once

#include "engine/base/Vector.h"

#include <deque>
#include <functional>

namespace cc {

class Scene;

/// The scene that runs and those that wait below it. Whoever changes the stack only says what comes next: the scenes
/// take turns between two frames. While they do, their handlers may ask for more: that is done afterwards, in order.
class SceneStack {
public:
    Scene* getRunning() const { return _running; }
    bool isToSwitch() const { return _running && _next; }
    int size() const { return int(_scenes.size()); }
    bool isOver() const { return _isOver; }   // the last scene was taken away
    bool isCleanupSent() const;               // the scene that leaves, or left last, will not come back

    void push(Scene* scene);
    void replace(Scene* scene);
    void pop();
    void popToLevel(int level);   // leaves so many scenes

    void switchToNext();
    void clear();   // ends all of them

private:
    bool isOnItsWay(const Scene* scene) const;
    void request(std::function<void()> change);
    void carryOutRequests();
    void replaceTop(Scene* scene);
    void shrinkTo(int level);
    void takeTurns();
    void endUnlessNeeded(Scene* scene);
    bool willRunAgain() const;   // the running scene, so that it must not be cleaned up

    Vector<Scene*> _scenes;   // the lowest first
    RefPtr<Scene> _running, _next;
    std::deque<std::function<void()>> _requests;
    bool _isChanging = false;   // and calls handlers
    bool _isLastGone = false;
    bool _isOver = false;
};

}
