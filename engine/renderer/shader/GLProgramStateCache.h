#pragma once

#include "engine/base/Map.h"
#include "engine/base/Shared.h"
#include "engine/renderer/shader/GLProgramState.h"

namespace cc {

/// One shared state for each program.
class GLProgramStateCache : public Shared<GLProgramStateCache> {
public:
    GLProgramState* getGLProgramState(GLProgram* program);

private:
    Map<GLProgram*, GLProgramState*> _states;
};

}
