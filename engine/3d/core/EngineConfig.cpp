#include "engine/3d/core/EngineConfig.h"

#include "engine/3d/core/Math.h"
#include "engine/3d/core/Modules.h"

#include <algorithm>
#include <bit>
#include <variant>

namespace H3D {

namespace {

using enum EngineConfig::Option;

constexpr struct Entry {
    EngineConfig::Option option;
    std::variant<int EngineConfig::*, bool EngineConfig::*> member;
} entries[] = {
    {MaxLogLevel, &EngineConfig::maxLogLevel},
    {MaxNumMessages, &EngineConfig::maxNumMessages},
    {TrilinearFiltering, &EngineConfig::trilinearFiltering},
    {MaxAnisotropy, &EngineConfig::maxAnisotropy},
    {SRGBLinearization, &EngineConfig::sRGBLinearization},
    {LoadTextures, &EngineConfig::loadTextures},
    {FastAnimation, &EngineConfig::fastAnimation},
    {ShadowMapSize, &EngineConfig::shadowMapSize},
    {SampleCount, &EngineConfig::sampleCount},
    {WireframeMode, &EngineConfig::wireframeMode},
    {DebugViewMode, &EngineConfig::debugViewMode},
    {DumpFailedShaders, &EngineConfig::dumpFailedShaders},
    {GatherTimeStats, &EngineConfig::gatherTimeStats},
};

const Entry* find(int option, const char* error)
{
    const auto* entry = std::ranges::find(entries, option, [](const Entry& entry) { return int(entry.option); });
    if (entry != std::end(entries)) return entry;
    Modules::setError(error);
    return nullptr;
}

void store(int& number, float value) { number = roundToInt(value); }
void store(bool& isOn, float value) { isOn = value != 0; }

}

float EngineConfig::getOption(int option) const
{
    const Entry* entry = find(option, "Invalid param for h3dGetOption");
    return entry ? std::visit([this](auto member) { return float(this->*member); }, entry->member) : NAN;
}

bool EngineConfig::setOption(int option, float value)
{
    if (option == ShadowMapSize) return setShadowMapSize(roundToInt(value));
    const Entry* entry = find(option, "Invalid param for h3dSetOption");
    if (entry) std::visit([&](auto member) { store(this->*member, value); }, entry->member);
    return entry;
}

bool EngineConfig::setShadowMapSize(int size)
{
    if (size == shadowMapSize) return true;
    if (size < 128 || size > 2048 || !std::has_single_bit(unsigned(size))) return false;
    Modules::log().write(LogMessage::Warning, "Failed to create shadow map: depth textures not supported");
    shadowMapSize = size;
    return false;
}

}
