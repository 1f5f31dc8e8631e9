#pragma once

#include "engine/3d/core/Timer.h"

#include <array>

namespace H3D {

/// Counts what the engine draws, and how long its work takes.
class StatManager {
public:
    enum Stat {
        TriCount = 100,
        BatchCount,
        LightPassCount,
        FrameTime,   // this and all other times are in milliseconds
        AnimationTime,
        GeoUpdateTime,
        ParticleSimTime,
        FwdLightsGPUTime,   // the values ending in GPUTime stay 0, because OpenGL ES 2 can't measure them
        DefLightsGPUTime,
        ShadowsGPUTime,
        ParticleGPUTime,
        TextureVMem,   // this and GeometryVMem are in MiB
        GeometryVMem
    };

    /// Adds the duration of its own lifetime to a statistic, if gatherTimeStats is on.
    class Stopwatch {
    public:
        explicit Stopwatch(Stat stat);
        Stopwatch(const Stopwatch&) = delete;
        ~Stopwatch();

    private:
        Stat _stat;
        Timer _timer;
    };

    float getStat(int stat, bool reset);   // NaN for an unknown statistic
    void incStat(Stat stat, double value) { _sums[stat - TriCount] += value; }
    void finishFrame();

private:
    std::array<double, GeometryVMem - TriCount + 1> _sums{};
    Timer _frameTimer{true};
};

}
