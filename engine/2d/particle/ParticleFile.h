#pragma once

#include "engine/2d/particle/EmitterSettings.h"
#include "engine/base/Value.h"
#include "engine/renderer/texture/Texture2D.h"

#include <optional>

namespace cc {

/// The content of a particle file, as effect editors write it.
struct ParticleFile {
    int totalParticles = 0;
    EmitterSettings settings;
    Vec2 position;
    BlendFunc blendFunc;
    RefPtr<Texture2D> texture;   // null if the file names none, or if it is missing

    /// Empty if the file can't be used, which is logged as an error. If `folder` isn't empty, the texture is searched
    /// for there.
    static std::optional<ParticleFile> read(
        const ValueMap& dictionary, const std::string& folder, const std::string& name);
};

}
