#pragma once

#include "engine/base/Vector.h"

namespace cc {

class Scene;

/// The scene that runs and those that wait below it. Whoever changes the stack only says what comes next: the scenes
/// take turns between two frames.
class SceneStack {
public:
    Scene* getRunning() const { return _running; }
    int size() const { return int(_scenes.size()); }
    bool isCleanupSent() const { return _sendCleanup; }   // the scene that leaves will not come back

    void push(Scene* scene);
    void replace(Scene* scene);
    void popToLevel(int level);   // leaves so many scenes

    void switchToNext();
    void clear();   // ends all of them

private:
    bool isRunningSceneBelowTop() const;   // then it comes back one day, and must not be cleaned up

    Vector<Scene*> _scenes;   // the lowest first
    RefPtr<Scene> _running, _next;
    bool _sendCleanup = false;
};

}
