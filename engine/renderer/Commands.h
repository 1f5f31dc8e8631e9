#pragma once

#include "engine/base/InlineFunction.h"
#include "engine/math/Color.h"
#include "engine/renderer/QuadBuffer.h"

#include <optional>
#include <span>

namespace cc {

class GLProgram;
class GLProgramState;
class Ref;
class Texture2D;

using DrawFunction = InlineFunction<176>;

// What a node asks the renderer to draw after the visit, in the order of `globalOrder`. The renderer copies what it
// needs and keeps the objects that a command names until the frame is drawn, so nobody has to keep a command. Without a
// program nothing is drawn.

/// What the programs of labels know as u_textColor and u_effectColor.
struct TextColors {
    Color4B text = Color4B::WHITE, effect = Color4B::WHITE;

    bool operator==(const TextColors&) const = default;
};

/// Quads in the space of their node. Those that follow one another with the same material are drawn in one call. Their
/// program gets them in world space, with the identity as the model-view matrix.
struct QuadCommand {
    float globalOrder = 0;
    Texture2D* texture = nullptr;
    GLProgramState* glProgramState = nullptr;
    BlendFunc blendFunc{};
    std::span<const V3F_C4B_T2F_Quad> quads{};
    const Mat4& modelView;
    std::optional<TextColors> textColors{};   // instead of those in the program's state
};

/// Calls a function that draws with OpenGL itself.
struct CustomCommand {
    float globalOrder = 0;
    Ref* owner = nullptr;   // kept alive until then
    DrawFunction func{};
};

/// Quads with a call of their own, whose program gets them in the space of their node: those that are many and seldom
/// change, or that a program of the game moves.
struct BatchCommand {
    float globalOrder = 0;
    Texture2D* texture = nullptr;
    GLProgramState* glProgramState = nullptr;
    BlendFunc blendFunc{};
    QuadBuffer quads{};
    std::ptrdiff_t firstQuad = 0, quadCount = 0;
    Mat4 modelView{};
};

/// One part of every vertex of a mesh.
struct MeshVertexAttrib {
    GLint size;   // in numbers
    GLenum type;
    int vertexAttrib;   // one of GLProgram::VERTEX_ATTRIB_...
    int attribSizeBytes;
};

/// Triangles from buffers of the caller.
struct MeshCommand {
    float globalOrder = 0;
    int vertexSizeBytes = 0;
    std::span<const MeshVertexAttrib> vertexAttribs{};   // of the owner; without any, the program's state has them
    Ref* owner = nullptr;                                // of the buffers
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

/// Brackets the commands that are queued until popGroup: `begin`, all of them in their own order, `end`. The GL::Target that
/// `begin` sets ends with the group.
struct GroupCommand {
    float globalOrder = 0;
    Ref* owner = nullptr;
    DrawFunction begin{}, end{};
    bool offscreen = false;   // draws into a texture: what lies outside the window counts too
    bool isStencil = false;   // drawn right before the group around it begins
    /// Set if it only hides parts of what it holds. Groups of one kind are drawn as one where they don't touch each other,
    /// unless it is 0.
    std::optional<std::uint32_t> clipKind{};
};

}
