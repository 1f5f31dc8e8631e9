#pragma once

#include "engine/base/Current.h"
#include "engine/base/Ref.h"
#include "engine/renderer/Commands.h"
#include "engine/renderer/QuadJoiner.h"
#include "engine/renderer/RenderQueue.h"
#include "engine/renderer/gl/GLName.h"

#include <cstdint>
#include <vector>

namespace cc {

/// Draws what the nodes queued during the visit, in global Z order and in as few calls as their materials allow.
class Renderer : public Current<Renderer> {
public:
    Renderer() = default;
    Renderer(const Renderer&) = delete;

    void initGLView();   // once there is a GL context; nothing is drawn before

    // What is queued while a frame is being drawn is dropped.
    void addCommand(const QuadCommand& command);
    void addCommand(CustomCommand command);
    void addCommand(const BatchCommand& command);
    void addCommand(const MeshCommand& command);
    void pushGroup(GroupCommand command);
    void popGroup();
    void popAllGroups() { _currentGroup = 0; }
    void render();
    void clean();   // forgets what is queued

    /// Whether a node of this size can be seen: only a hint, always true where the answer would cost more than drawing.
    bool checkVisibility(const Mat4& transform, const Size& size) const;

    // For use inside a command, with program, texture and blending set.
    void drawVertices(GLenum mode, std::span<const V3F_C4B_T2F> vertices);   // that change all the time
    void drawVertices(GLenum mode, std::span<const V3F_C4B_T2F> vertices, std::span<const std::uint16_t> indices);
    void drawBuffer(GLenum mode, GLuint vertexBuffer, std::ptrdiff_t count);   // of the same vertices
    void drawQuads(GLuint vertexBuffer, std::ptrdiff_t first, std::ptrdiff_t count);

    // Of the current frame; who calls OpenGL alone adds to them.
    std::ptrdiff_t getDrawnBatches() const { return _drawnBatches; }
    std::ptrdiff_t getDrawnVertices() const { return _drawnVertices; }
    void addDrawnBatches(std::ptrdiff_t number) { _drawnBatches += number; }
    void addDrawnVertices(std::ptrdiff_t number) { _drawnVertices += number; }

private:
    /// Quads of equal materials are drawn in one call. A state is applied then, so it is the same for all of them.
    struct Material {
        Texture2D* texture;
        GLProgram* program;
        GLProgramState* state{};   // null when the program has no uniforms to be set
        BlendFunc blend{};
        std::optional<TextColors> textColors{};

        bool operator==(const Material&) const = default;
    };

    struct Group {
        RenderQueue queue;
        std::size_t parent = 0;
        DrawFunction begin, end;
        bool offscreen = false;   // it or a group around it draws into a texture
        std::size_t stencil = 0;
        std::optional<std::uint32_t> clipKind{};
        std::size_t firstQuad = 0, quadCount = 0;   // of all it holds
    };

    void keep(Ref* object);
    RenderQueue& currentQueue() { return _groups[_currentGroup].queue; }
    void addFunction(float globalOrder, DrawFunction function);
    std::uint32_t addMaterial(const QuadCommand& command);
    V3F_C4B_T2F_Quad* reserveQuads(std::size_t count);
    void sort();
    bool joinQuads(Group& group);
    bool joinClips(Group& group);
    std::uint32_t findRun(const RenderCommand& command);
    bool staysInPlace(const RenderCommand& command);
    void gatherQuads(Group& group);
    void drawGroup(Group& group);
    void drawRun();
    void drawMesh(const MeshCommand& mesh);
    void drawInPieces(std::ptrdiff_t quads);
    void countCall(std::ptrdiff_t vertices);

    // The frame. Everything in it keeps its memory for the next one.
    std::vector<Group> _groups = std::vector<Group>(1);   // the first one is the frame itself
    std::size_t _groupCount = 1;
    std::size_t _currentGroup = 0;
    std::vector<DrawFunction> _functions;
    std::vector<MeshCommand> _meshes;
    std::vector<Material> _materials;
    std::vector<RefPtr<Ref>> _kept;                            // what the commands name
    std::vector<V3F_C4B_T2F_Quad> _quads, _quadsInDrawOrder;   // in world space
    std::size_t _quadCount = 0;

    QuadJoiner _joiner;
    RenderCommand _run;   // quads that will be drawn together
    bool _ready = false;
    bool _hasGPU = true;
    std::ptrdiff_t _startedQuads = 0, _waitingQuads = 0;   // that a driver without one has begun to draw, and has not
    bool _drawing = false;
    GLBuffer _quadBuffer, _quadIndices, _vertexBuffer, _indexBuffer;
    std::ptrdiff_t _drawnBatches = 0, _drawnVertices = 0;
};

}
