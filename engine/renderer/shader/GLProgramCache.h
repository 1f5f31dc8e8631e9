#pragma once

#include "engine/base/Map.h"
#include "engine/base/Shared.h"
#include "engine/renderer/shader/GLProgram.h"

namespace cc {

/// The shader programs by name: those of the engine, and those that the game adds.
class GLProgramCache : public Ref, public Shared<GLProgramCache> {
public:
    /// Null when there is none. A program of the engine is compiled when it is first asked for: all would take longer
    /// than the rest of the start.
    GLProgram* getGLProgram(const std::string& key);
    void addGLProgram(GLProgram* program, const std::string& key);   // the first of a name stays
    bool isBuiltin(const GLProgram* program) const;                  // one of the engine
    void loadDefaultGLPrograms();                                    // all that are not there yet
    void reloadDefaultGLPrograms();                                  // the same objects in a new GL context

private:
    GLProgram* addBuiltin(const std::string& key, GLProgram* program);

    Map<std::string, GLProgram*> _programs;
    std::vector<const GLProgram*> _builtins;   // those of them that the engine has
};

}
