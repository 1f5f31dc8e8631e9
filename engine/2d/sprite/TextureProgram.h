#pragma once

#include "engine/2d/node/Node.h"
#include "engine/renderer/shader/GLProgramState.h"

namespace cc {

/// Before a node gets another texture. A program that the game has set stays, unless this kind of texture needs another one.
inline void useProgramFor(const Texture2D* texture, const Texture2D* former, Node& node)
{
    const std::string program = programNameFor(texture, true);
    if (!node.getGLProgramState() || program != programNameFor(former, true))
        node.setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(program));
}

}
