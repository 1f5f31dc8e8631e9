#pragma once

namespace cc {

/// Runs the 3D engine inside the 2D one, and feeds it the game's files. It starts when it is first needed, so a game
/// without 3D pays nothing for it, and ends with the Director.
class H3DEngine {
public:
    static H3DEngine* getInstance();

    void init();   // does nothing while it runs; ends the process if it can't start

    /// The handle of the pipeline that 3D layers draw with. It is loaded anew if a script has removed it.
    int getPipeLineResource();

    /// Loads all resources that wait, and those that they name, from "res/content/" or else "system/content/".
    void loadResourcesFromDisk();

private:
    H3DEngine() = default;
    int loadPipeline();
};

}
