#pragma once

#include "engine/3d/core/EngineConfig.h"
#include "engine/3d/core/EngineLog.h"

namespace H3D {

class RenderDevice;
class Renderer;
class ResourceManager;
class SceneManager;
class StatManager;

/// Holds the services of the 3D engine, from `init` to `release`. All of them belong to the main thread.
class Modules {
public:
    static constexpr const char* versionString = "H3D 1.0.0 Beta5";

    static bool init();   // after a failure there is only the log, which says why
    static void release();
    static bool isRunning();

    static EngineLog& log();
    static EngineConfig& config();
    static StatManager& stats();
    static RenderDevice& device();
    static Renderer& renderer();
    static ResourceManager& resMan();
    static SceneManager& sceneMan();

    /// Notes a caller's mistake, such as a handle that names nothing.
    static void setError(const char* text1, const char* text2 = "")
    {
        log().write(LogMessage::DebugInfo, "%s%s", text1, text2);
    }
};

}
