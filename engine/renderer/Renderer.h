#pragma once

#include "engine/base/Current.h"
#include "engine/renderer/Arranger.h"
#include "engine/renderer/StencilClip.h"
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
    void addCommand(BatchCommand command);
    void addCommand(const MeshCommand& command);
    void pushGroup(GroupCommand command);
    void popGroup();
    void popAllGroups() { _list.currentGroup = 0; }
    void render();
    void clean();   // forgets what is queued
    StencilClip::Frame& clips() { return _clips; }
    bool hasGPU() const { return _hasGPU; }   // or the driver draws by itself

    /// Whether a node of this size can be seen: only a hint, always true where the answer would cost more than drawing.
    bool checkVisibility(const Mat4& transform, const Size& size) const;

    void drawBatch(const BatchCommand& batch);   // at once, for use inside a command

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
    void drawGroup(DrawList::Group& group);
    void drawRun();
    void drawMesh(const MeshCommand& mesh);
    void drawInPieces(std::ptrdiff_t quads);
    void countCall(std::ptrdiff_t vertices);

    DrawList _list;
    Arranger _arranger{_list};
    std::vector<MeshCommand> _meshes;
    StencilClip::Frame _clips;
    RenderCommand _run;   // quads that will be drawn together
    bool _ready = false;
    bool _hasGPU = true;
    std::ptrdiff_t _startedQuads = 0, _waitingQuads = 0;   // that a driver without one has begun to draw, and has not
    bool _drawing = false;
    GLBuffer _quadBuffer, _quadIndices, _vertexBuffer, _indexBuffer;
    std::ptrdiff_t _drawnBatches = 0, _drawnVertices = 0;
};

}
