#pragma once

#include "engine/base/Map.h"
#include "engine/renderer/shader/GLProgramState.h"

namespace cc {

/// One shared state for each program.
class GLProgramStateCache {
public:
    static GLProgramStateCache* getInstance();
    static void destroyInstance();
    GLProgramState* getGLProgramState(GLProgram* program);

private:
    Map<GLProgram*, GLProgramState*> _states;
};

}
