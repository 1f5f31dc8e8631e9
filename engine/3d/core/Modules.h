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

    static bool init();   // after a failure, only the log can be used, which names the cause
    static void release();
    static bool isRunning();

    static EngineLog& log();
    static EngineConfig& config();
    static StatManager& stats();
    static RenderDevice& device();
    static Renderer& renderer();
    static ResourceManager& resMan();
    static SceneManager& sceneMan();

    /// Logs a mistake of the caller, such as an invalid handle.
    static void setError(const char* text1, const char* text2 = "")
    {
        log().write(LogMessage::DebugInfo, "%s%s", text1, text2);
    }
};

}
