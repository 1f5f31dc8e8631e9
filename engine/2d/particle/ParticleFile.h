#pragma once

#include "engine/2d/particle/EmitterSettings.h"
#include "engine/base/Value.h"
#include "engine/renderer/texture/Texture2D.h"

#include <optional>

namespace cc {

/// What a particle file, as the effect editors write it, holds.
struct ParticleFile {
    int totalParticles = 0;
    EmitterSettings settings;
    Vec2 position;
    BlendFunc blendFunc;
    RefPtr<Texture2D> texture;   // may be missing

    /// None, with a line in the log, for what can't be used. Its picture is looked for in the folder, if one is given.
    static std::optional<ParticleFile> read(
        const ValueMap& dictionary, const std::string& folder, const std::string& name);
};

}
