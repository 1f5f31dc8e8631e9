#pragma once

#include "engine/base/InlineFunction.h"
#include "engine/math/Mat4.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/QuadBuffer.h"
#include "engine/renderer/Vertex.h"

#include <optional>
#include <span>

namespace cc {

class GLProgram;
class GLProgramState;
class Ref;
class Texture2D;

using DrawFunction = InlineFunction<176>;

// Nodes queue these commands during the visit, and the renderer draws them after it, in the order of `globalOrder`. It
// copies the command and keeps the objects in it alive until the frame is drawn. If its `glProgramState` is null, quads
// with a texture are drawn with the usual program, and all other commands are ignored.

/// The values of the uniforms u_textColor and u_effectColor, which the programs of labels have.
struct TextColors {
    Color4B text = Color4B::WHITE, effect = Color4B::WHITE;

    bool operator==(const TextColors&) const = default;
};

/// Quads in the coordinates of their node. Consecutive quads with the same material are drawn in one call. The renderer
/// converts them to world space, so their program gets the identity as its model-view matrix.
struct QuadCommand {
    float globalOrder = 0;
    Texture2D* texture = nullptr;
    GLProgramState* glProgramState = nullptr;
    BlendFunc blendFunc{};
    std::span<const V3F_C4B_T2F_Quad> quads{};
    const Mat4& modelView;
    std::optional<TextColors> textColors{};   // override the colours in glProgramState
};

/// Runs a function that calls OpenGL directly.
struct CustomCommand {
    float globalOrder = 0;
    Ref* owner = nullptr;   // kept alive until the function has run
    DrawFunction func{};
};

/// Quads with a draw call of their own. Their program gets them in the coordinates of their node. Use it for many quads
/// that seldom change, or if a vertex shader of the game moves them.
struct BatchCommand {
    float globalOrder = 0;
    Texture2D* texture = nullptr;
    GLProgramState* glProgramState = nullptr;
    BlendFunc blendFunc{};
    QuadBuffer quads{};
    std::ptrdiff_t firstQuad = 0, quadCount = 0;
    Mat4 modelView{};
};

/// One attribute of the vertices of a mesh.
struct MeshVertexAttrib {
    GLint size;   // number of components
    GLenum type;
    int vertexAttrib;   // one of GLProgram::VERTEX_ATTRIB_...
    int attribSizeBytes;
};

/// Indexed geometry from OpenGL buffers of the caller.
struct MeshCommand {
    float globalOrder = 0;
    int vertexSizeBytes = 0;
    /// Must live as long as the owner; if empty, glProgramState sets the attributes.
    std::span<const MeshVertexAttrib> vertexAttribs{};
    Ref* owner = nullptr;   // of the buffers; kept alive until they are drawn
    Texture2D* texture = nullptr;
    GLProgramState* glProgramState = nullptr;
    BlendFunc blendFunc{};
    GLuint vertexBuffer = 0, indexBuffer = 0;
    GLenum primitive = GL_TRIANGLES, indexFormat = GL_UNSIGNED_SHORT;
    std::ptrdiff_t indexCount = 0;
    Mat4 modelView{};
    Vec4 displayColor{1, 1, 1, 1};
    bool cullFaceEnabled = false, depthTestEnabled = false;
};

/// Groups all commands that are queued until popGroup. The renderer calls `begin`, draws these commands in their own
/// order, and calls `end`. Then it restores the GL::Target from before the group.
struct GroupCommand {
    float globalOrder = 0;
    Ref* owner = nullptr;
    DrawFunction begin{}, end{};
    bool offscreen = false;   // draws into a texture, so nodes outside the window are drawn too
    bool isStencil = false;   // this is the stencil of the enclosing group, drawn right before that group's `begin`
    /// Set if the group only clips its commands. Groups with the same clipKind are merged where they don't overlap. A
    /// group with clipKind 0 is never merged.
    std::optional<std::uint32_t> clipKind{};
};

}
