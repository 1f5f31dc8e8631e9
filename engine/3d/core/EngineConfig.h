#pragma once

namespace H3D {

/// The options of the 3D engine. Scripts set them by number.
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

    float getOption(int option) const;   // NaN for an unknown option
    bool setOption(int option, float value);

    int maxLogLevel = 4;        // the highest LogMessage::Level that is logged
    int maxNumMessages = 512;   // that the log can hold; 0 for no limit
    int maxAnisotropy = 1;
    int sampleCount = 0;
    bool trilinearFiltering = true;
    bool loadTextures = true;
    bool fastAnimation = true;   // uses whole animation frames, without interpolation
    bool debugViewMode = false;
    bool dumpFailedShaders = true;
    bool gatherTimeStats = true;

    // These options are only stored, because OpenGL ES 2 doesn't support them.
    int shadowMapSize = 1024;
    bool sRGBLinearization = false;
    bool wireframeMode = false;

private:
    bool setShadowMapSize(int size);
};

}
