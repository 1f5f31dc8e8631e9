#include "engine/renderer/shader/GLProgramStateCache.h"

#include "engine/base/Caches.h"

namespace cc {

static GLProgramStateCache* sharedCache = nullptr;

GLProgramStateCache* GLProgramStateCache::getInstance()
{
    if (!sharedCache) {
        sharedCache = new GLProgramStateCache;
        caches::onEnd(destroyInstance);
    }
    return sharedCache;
}

void GLProgramStateCache::destroyInstance() { delete std::exchange(sharedCache, nullptr); }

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
