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
        FrameTime,   // this and the other times in milliseconds
        AnimationTime,
        GeoUpdateTime,
        ParticleSimTime,
        FwdLightsGPUTime,   // OpenGL ES 2 can't measure these four: they stay 0
        DefLightsGPUTime,
        ShadowsGPUTime,
        ParticleGPUTime,
        TextureVMem,   // these two in MiB
        GeometryVMem
    };

    /// Adds the time of its own life to a statistic, if the options ask for times.
    class Stopwatch {
    public:
        explicit Stopwatch(Stat stat);
        Stopwatch(const Stopwatch&) = delete;
        ~Stopwatch();

    private:
        Stat _stat;
        Timer _timer;
    };

    float getStat(int stat, bool reset);   // NaN for an unknown one
    void incStat(Stat stat, double value) { _sums[stat - TriCount] += value; }
    void finishFrame();

private:
    std::array<double, GeometryVMem - TriCount + 1> _sums{};
    Timer _frameTimer{true};
};

}
