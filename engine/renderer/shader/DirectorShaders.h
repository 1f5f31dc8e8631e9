#pragma once

#include "engine/base/Vector.h"
#include "engine/math/Color.h"

namespace cc {

class GLProgram;
class GLProgramState;

inline constexpr const char* shaderNameStroke = "qrvShader_Stroke";   // in the GLProgramCache

/// Programs from the shader files of the game, which scripts and special nodes ask for. Where a file is missing or
/// faulty there is no program; the log tells.
class DirectorShaders {
public:
    DirectorShaders();
    ~DirectorShaders();

    void createPkmaShader();   // for pictures whose colours and alpha lie in two textures
    GLProgram* getPkmaShader() const { return _pkma; }

    void createOutlineShader(const Vec3& color, float radius, float threshold);
    GLProgramState* getOutlineShader(std::ptrdiff_t index) const;   // in order of creation; null beyond the last

    /// The one state of the stroke program, with these values from now on.
    GLProgramState* getStrokeProgramState(
        float outlineSize, const Color3B& outlineColor, const Size& textureSize, const Color3B& foregroundColor) const;

private:
    RefPtr<GLProgram> _pkma;
    Vector<GLProgramState*> _outlines;
};

}
