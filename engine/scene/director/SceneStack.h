#pragma once

#include "engine/base/Vector.h"

#include <deque>
#include <functional>

namespace cc {

class Scene;

/// The running scene, and the scenes that wait below it. Changes take effect between two frames. If event handlers
/// request further changes meanwhile, these follow afterwards, in order.
class SceneStack {
public:
    Scene* getRunning() const { return _running; }
    bool isToSwitch() const { return _running && _next; }
    int size() const { return int(_scenes.size()); }
    bool isOver() const { return _isOver; }   // the last scene was removed
    /// Whether the running scene will be cleaned up when it exits, because it won't be shown again. If no change is
    /// pending, whether this has happened to the scene before it.
    bool isCleanupSent() const;

    void push(Scene* scene);
    void replace(Scene* scene);
    void pop();
    void popToLevel(int level);   // keeps the lowest `level` scenes

    void switchToNext();
    void clear();   // ends all scenes

private:
    bool isPending(const Scene* scene) const;
    void request(std::function<void()> change);
    void carryOutRequests();
    void replaceTop(Scene* scene);
    void shrinkTo(int level);
    void startNext();
    void endUnlessNeeded(Scene* scene);
    bool willRunAgain() const;   // whether the running scene will be shown again, and must not be cleaned up

    Vector<Scene*> _scenes;   // the lowest first
    RefPtr<Scene> _running, _next;
    std::deque<std::function<void()>> _requests;
    int _interruptions = 0;     // successive transitions that were replaced before their end
    bool _isChanging = false;   // a change is in progress, and may call event handlers
    bool _isLastGone = false;
    bool _isOver = false;
};

}
