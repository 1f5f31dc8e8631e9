#pragma once

#include "engine/base/Map.h"
#include "engine/base/Shared.h"
#include "engine/renderer/shader/GLProgram.h"

namespace cc {

/// Shader programs by name: the built-in ones, and those that the game adds.
class GLProgramCache : public Ref, public Shared<GLProgramCache> {
public:
    /// Null if no program has this key. A built-in program is compiled when it is first needed, because compiling all
    /// of them would take longer than the rest of the start.
    GLProgram* getGLProgram(const std::string& key);
    void addGLProgram(GLProgram* program, const std::string& key);   // ignored if the key is in use
    bool isBuiltin(const GLProgram* program) const;
    void loadDefaultGLPrograms();     // compiles the built-in programs that aren't compiled yet
    void reloadDefaultGLPrograms();   // compiles the built-in programs again, after the GL context was lost

private:
    GLProgram* addBuiltin(const std::string& key, GLProgram* program);

    Map<std::string, GLProgram*> _programs;
    std::vector<const GLProgram*> _builtins;   // the built-in ones of _programs
};

}
