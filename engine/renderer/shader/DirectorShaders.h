#pragma once

#include "engine/base/Vector.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

namespace cc {

class GLProgram;
class GLProgramState;

inline constexpr const char* shaderNameStroke = "qrvShader_Stroke";   // its key in GLProgramCache

/// Shader programs from files of the game, for scripts and for special nodes. If a file is missing or faulty, there is
/// no program, and the log names the cause.
class DirectorShaders {
public:
    DirectorShaders();
    ~DirectorShaders();

    void createPkmaShader();   // for images with colours and alpha in two textures
    GLProgram* getPkmaShader() const { return _pkma; }

    void createOutlineShader(const Vec3& color, float radius, float threshold);
    GLProgramState* getOutlineShader(std::ptrdiff_t index) const;   // by order of creation; null beyond the last

    /// Sets these values in the stroke program's shared state and returns it. Null if the program's file is missing or
    /// faulty.
    GLProgramState* getStrokeProgramState(
        float outlineSize, const Color3B& outlineColor, const Size& textureSize, const Color3B& foregroundColor) const;

private:
    RefPtr<GLProgram> _pkma;
    Vector<GLProgramState*> _outlines;
};

}
