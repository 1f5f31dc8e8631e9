#pragma once

namespace H3D {

/// The switches of the engine. Scripts reach them by number.
struct EngineConfig {
    enum Option {
        MaxLogLevel = 1,
        MaxNumMessages,
        TrilinearFiltering,
        MaxAnisotropy,
        SRGBLinearization,
        LoadTextures,
        FastAnimation,
        ShadowMapSize,
        SampleCount,
        WireframeMode,
        DebugViewMode,
        DumpFailedShaders,
        GatherTimeStats
    };

    float getOption(int option) const;   // NaN for an unknown one
    bool setOption(int option, float value);

    int maxLogLevel = 4;        // of LogMessage
    int maxNumMessages = 512;   // that wait in the log; 0 for no limit
    int maxAnisotropy = 1;
    int sampleCount = 0;
    bool trilinearFiltering = true;
    bool loadTextures = true;
    bool fastAnimation = true;   // whole frames, without what lies between them
    bool debugViewMode = false;
    bool dumpFailedShaders = true;
    bool gatherTimeStats = true;

    // OpenGL ES 2 can do none of these; they are only remembered.
    int shadowMapSize = 1024;
    bool sRGBLinearization = false;
    bool wireframeMode = false;

private:
    bool setShadowMapSize(int size);
};

}
