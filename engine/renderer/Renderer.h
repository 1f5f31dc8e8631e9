#pragma once

#include "engine/base/Current.h"
#include "engine/math/Geometry.h"
#include "engine/renderer/DrawSorter.h"
#include "engine/renderer/StencilClip.h"
#include "engine/renderer/gl/GLName.h"

#include <cstdint>
#include <vector>

namespace cc {

/// Draws the commands that nodes queued during the visit, in global Z order and in as few draw calls as their materials
/// allow.
class Renderer : public Current<Renderer> {
public:
    Renderer() = default;
    Renderer(const Renderer&) = delete;

    void initGLView();   // call it once there is a GL context; nothing is drawn before

    // Commands that are queued while a frame is being drawn are ignored.
    void addCommand(const QuadCommand& command);
    void addCommand(CustomCommand command);
    void addCommand(BatchCommand command);
    void addCommand(const MeshCommand& command);
    void pushGroup(GroupCommand command);
    void popGroup();
    void popAllGroups() { _list.currentGroup = 0; }
    void render();
    void clean();   // drops all queued commands
    StencilClip::Frame& clips() { return _clips; }
    bool hasGPU() const { return _hasGPU; }   // false if the driver renders in software

    /// False if a node of this size is outside the window. It is only a hint: always true where the check would take
    /// longer than drawing the node.
    bool checkVisibility(const Mat4& transform, const Size& size) const;

    void drawBatch(const BatchCommand& batch);   // draws immediately; call it only inside a command

    // Call these inside a command, after setting program, texture and blending.
    void drawVertices(GLenum mode, std::span<const V3F_C4B_T2F> vertices);     // for vertices that change in each frame
    void drawBuffer(GLenum mode, GLuint vertexBuffer, std::ptrdiff_t count);   // the buffer contains V3F_C4B_T2F
    void drawQuads(GLuint vertexBuffer, std::ptrdiff_t first, std::ptrdiff_t count);

    // Statistics of the current frame. Code that calls OpenGL's draw functions itself adds its numbers here.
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
    DrawSorter _sorter{_list};
    std::vector<MeshCommand> _meshes;
    StencilClip::Frame _clips;
    RenderCommand _run;   // quads that will be drawn together
    bool _ready = false;
    bool _hasGPU = true;
    /// For software rendering: the quads before and after the last glFlush.
    std::ptrdiff_t _startedQuads = 0, _waitingQuads = 0;
    bool _drawing = false;
    GLBuffer _quadBuffer, _quadIndices, _vertexBuffer;
    std::ptrdiff_t _drawnBatches = 0, _drawnVertices = 0;
};

}
