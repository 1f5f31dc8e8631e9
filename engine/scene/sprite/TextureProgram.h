#pragma once

#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/node/Node.h"

namespace cc {

/// Selects the shader program when a node gets another texture. A program that the game has set stays, unless the new
/// kind of texture needs a different one.
inline void useProgramFor(const Texture2D* texture, const Texture2D* former, Node& node)
{
    const std::string program = programNameFor(texture, true);
    if (!node.getGLProgramState() || program != programNameFor(former, true))
        node.setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(program));
}

}
