#include "engine/3d/core/StatManager.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/device/GPUBuffer.h"
#include "engine/3d/device/GPUTexture.h"

#include <cmath>

namespace H3D {

StatManager::Stopwatch::Stopwatch(Stat stat) : _stat(stat), _timer(Modules::config().gatherTimeStats) {}

StatManager::Stopwatch::~Stopwatch() { Modules::stats().incStat(_stat, _timer.getElapsedTimeMS()); }

float StatManager::getStat(int stat, bool reset)
{
    if (stat < TriCount || stat > GeometryVMem) {
        Modules::setError("Invalid param for h3dGetStat");
        return NAN;
    }
    if (stat == TextureVMem) return GPUTexture::bytesOfAll() / 1024 / 1024.0f;
    if (stat == GeometryVMem) return GPUBuffer::bytesOfAll() / 1024 / 1024.0f;
    double& sum = _sums[stat - TriCount];
    const float result = sum;
    if (reset) sum = 0;
    return result;
}

void StatManager::finishFrame()
{
    _sums[FrameTime - TriCount] = _frameTimer.getElapsedTimeMS();
    _frameTimer.reset();
}

}
