#pragma once

#include "engine/base/Permanent.h"

namespace cc {

/// Runs the 3D engine inside the 2D engine, and loads the game's files for it. It starts when it is first needed, so a
/// game without 3D pays nothing for it, and ends with the Director.
class H3DEngine : public Permanent<H3DEngine> {
public:
    void init();   // does nothing if the engine is running; ends the process if it can't start

    /// The handle of the pipeline that 3D layers draw with. It is loaded again if a script has removed it.
    int getPipeLineResource();

    /// Loads all resources that have been added, and all that these refer to, from "res/content/" or else
    /// "system/content/".
    void loadResourcesFromDisk();

private:
    friend Permanent;
    H3DEngine() = default;
    int loadPipeline();
};

}
