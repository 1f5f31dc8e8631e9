#include "engine/3d/core/EngineConfig.h"

#include "engine/3d/core/Math.h"
#include "engine/3d/core/Modules.h"

#include <bit>

namespace H3D {

float EngineConfig::getOption(int option)
{
    if (option == MaxNumMessages) return Modules::log().maxMessages;
    if (const int* number = findNumber(option)) return *number;
    if (const bool* isOn = findSwitch(option)) return *isOn;
    Modules::setError("Invalid param for h3dGetOption");
    return NAN;
}

bool EngineConfig::setOption(int option, float value)
{
    if (option == ShadowMapSize) return setShadowMapSize(roundToInt(value));
    if (option == MaxNumMessages) {
        Modules::log().maxMessages = roundToInt(value);
    } else if (int* number = findNumber(option)) {
        *number = roundToInt(value);
    } else if (bool* isOn = findSwitch(option)) {
        *isOn = value != 0;
    } else {
        Modules::setError("Invalid param for h3dSetOption");
        return false;
    }
    return true;
}

int* EngineConfig::findNumber(int option)
{
    switch (option) {
    case MaxLogLevel: return &Modules::log().maxLevel;
    case MaxAnisotropy: return &maxAnisotropy;
    case ShadowMapSize: return &shadowMapSize;
    case SampleCount: return &sampleCount;
    default: return nullptr;
    }
}

bool* EngineConfig::findSwitch(int option)
{
    switch (option) {
    case TrilinearFiltering: return &trilinearFiltering;
    case SRGBLinearization: return &sRGBLinearization;
    case LoadTextures: return &loadTextures;
    case FastAnimation: return &fastAnimation;
    case WireframeMode: return &wireframeMode;
    case DebugViewMode: return &debugViewMode;
    case DumpFailedShaders: return &dumpFailedShaders;
    case GatherTimeStats: return &gatherTimeStats;
    default: return nullptr;
    }
}

bool EngineConfig::setShadowMapSize(int size)
{
    if (size == shadowMapSize) return true;
    if (size < 128 || size > 2048 || !std::has_single_bit(unsigned(size))) return false;
    Modules::log().writeWarning("Failed to create shadow map: depth textures not supported");
    shadowMapSize = size;
    return false;
}

}
