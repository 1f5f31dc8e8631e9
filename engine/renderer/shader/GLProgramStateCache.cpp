#include "engine/renderer/shader/GLProgramStateCache.h"

namespace cc {

GLProgramState* GLProgramStateCache::getGLProgramState(GLProgram* program)
{
    if (!program) return nullptr;
    if (auto* state = _states.at(program)) return state;
    auto state = makeRef<GLProgramState>();
    state->init(program);
    _states.insert(program, state);
    return state;
}

}
