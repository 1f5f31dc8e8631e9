#include "engine/renderer/Renderer.h"

#include "engine/base/Log.h"
#include "engine/math/View.h"
#include "engine/renderer/gl/Configuration.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/gl/Target.h"
#include "engine/renderer/shader/GLProgramState.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstddef>

namespace cc {

namespace {

using enum RenderCommand::Type;

constexpr std::ptrdiff_t quadsInCall = 10922;   // limited by 65536 indices
constexpr int indicesOfQuad = 6;

void pointAtVertices(std::size_t offset)
{
    constexpr GLsizei stride = sizeof(V3F_C4B_T2F);
    const auto at = [offset](std::size_t member) { return reinterpret_cast<const void*>(offset + member); };
    GL::enableVertexAttribs(GL::VERTEX_ATTRIB_FLAG_POS_COLOR_TEX);
    glVertexAttribPointer(
        GLProgram::VERTEX_ATTRIB_POSITION, 3, GL_FLOAT, GL_FALSE, stride, at(offsetof(V3F_C4B_T2F, vertices)));
    glVertexAttribPointer(
        GLProgram::VERTEX_ATTRIB_COLOR, 4, GL_UNSIGNED_BYTE, GL_TRUE, stride, at(offsetof(V3F_C4B_T2F, colors)));
    glVertexAttribPointer(
        GLProgram::VERTEX_ATTRIB_TEX_COORD, 2, GL_FLOAT, GL_FALSE, stride, at(offsetof(V3F_C4B_T2F, texCoords)));
}

void drawIndices(std::ptrdiff_t firstQuad, std::ptrdiff_t quads)
{
    const auto offset = reinterpret_cast<const void*>(firstQuad * indicesOfQuad * sizeof(std::uint16_t));
    glDrawElements(GL_TRIANGLES, GLsizei(quads * indicesOfQuad), GL_UNSIGNED_SHORT, offset);
}

void pointAtVertices(const MeshCommand& mesh)
{
    unsigned flags = 0;
    std::uintptr_t offset = 0;
    for (const MeshVertexAttrib& attrib : mesh.vertexAttribs) {
        glVertexAttribPointer(attrib.vertexAttrib, attrib.size, attrib.type, GL_FALSE, mesh.vertexSizeBytes,
            reinterpret_cast<const void*>(offset));
        flags |= 1u << attrib.vertexAttrib;
        offset += attrib.attribSizeBytes;
    }
    if (flags) GL::enableVertexAttribs(flags);
}

void setColor(GLProgram& program, const char* uniform, const Color4B& color)
{
    const Color4F c(color);
    program.setUniformLocationWith4f(program.getUniformLocation(uniform), c.r, c.g, c.b, c.a);
}

void bindBuffers(GLuint vertices, GLuint indices)
{
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
}

/// Whether the projection maps the scene exactly to the window. A game may set another one, which shows more or is
/// rotated.
bool showsWindow(const Mat4& projection)
{
    const auto& m = projection.m;
    const auto& [width, height] = View::size;
    const float middle = m[15], nothing = std::fabs(middle) * 0.0001f;
    const auto are = [nothing](float a, float b) { return std::fabs(a - b) < nothing; };
    return are(m[0] * width, 2 * middle) && are(m[5] * height, 2 * middle) && are(m[12], -middle) &&
           are(m[13], -middle) && are(m[1] * width, 0) && are(m[3] * width, 0) && are(m[4] * height, 0) &&
           are(m[7] * height, 0);
}

bool hasExactPixels(const Texture2D* texture) { return texture && texture->getInset() == Inset::HUNDREDTH; }

/// Moves an image without smoothing by 1/16 of a pixel. If the borders of its pixels were exactly on the middles of the
/// window's pixels, as in a sprite with an odd width, rounding would draw one of them twice and leave out another.
Mat4 offMiddles(Mat4 modelView)
{
    const float pixel = View::size.width / GL::getTarget().viewport.width, hair = pixel / 16;
    modelView.m[12] -= hair;
    modelView.m[13] -= hair;
    return modelView;
}

}

void Renderer::initGLView()
{
    std::vector<std::uint16_t> indices;
    for (int corner = 0; corner < quadsInCall * 4; corner += 4)
        for (int i : {0, 1, 2, 3, 2, 1}) indices.push_back(corner + i);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _quadIndices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof indices[0], indices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    const std::string driver = Configuration::getInstance()->getValue("gl.renderer").asString();
    _hasGPU = driver.find("llvmpipe") == driver.npos;
    _ready = true;
}

void Renderer::addCommand(const QuadCommand& command)
{
    if (_drawing || command.quads.empty() || (!command.glProgramState && !command.texture)) return;
    if (!hasExactPixels(command.texture)) return _list.addQuads(command);
    const auto& [order, texture, state, blend, quads, modelView, textColors] = command;
    _list.addQuads({order, texture, state, blend, quads, offMiddles(modelView), textColors});
}

void Renderer::addCommand(CustomCommand command)
{
    if (_drawing) return;
    _list.keep(command.owner);
    _list.addFunction(command.globalOrder, std::move(command.func));
}

void Renderer::addCommand(BatchCommand command)
{
    if (!command.glProgramState && command.texture)
        command.glProgramState = GLProgramState::getOrCreateWithGLProgramName(programNameFor(command.texture, false));
    if (_drawing || !command.glProgramState || !command.quadCount) return;
    _list.keep(command.glProgramState);
    _list.keep(command.texture);
    if (hasExactPixels(command.texture)) command.modelView = offMiddles(command.modelView);
    const float order = command.globalOrder;
    _list.addFunction(order, [this, batch = std::move(command)] { drawBatch(batch); });
}

void Renderer::addCommand(const MeshCommand& command)
{
    if (_drawing || !command.glProgramState) return;
    _list.keep(command.owner);
    _list.keep(command.texture);
    _list.keep(command.glProgramState);
    _list.addFunction(command.globalOrder, [this, i = _meshes.size()] { drawMesh(_meshes[i]); });
    _meshes.push_back(command);
}

void Renderer::pushGroup(GroupCommand command)
{
    if (!_drawing) _list.pushGroup(std::move(command));
}

void Renderer::popGroup()
{
    if (!_drawing) _list.popGroup();
}

void Renderer::render()
{
    if (_drawing) return log("A frame can't be drawn inside of another one");
    if (_ready) {
        _drawing = true;
        _drawnBatches = _drawnVertices = 0;
        _startedQuads = _waitingQuads = 0;
        _sorter.sort();
        // The driver keeps the memory of a buffer while its size stays the same, so the size grows in steps.
        const std::size_t step = std::bit_ceil(_list.quadCount) / 16 + 1;
        const std::size_t size = std::min((_list.quadCount / step + 1) * step, _list.quads.size());
        glBindBuffer(GL_ARRAY_BUFFER, _quadBuffer);
        glBufferData(GL_ARRAY_BUFFER, size * sizeof _list.quads[0], _list.quads.data(), GL_STREAM_DRAW);
        glBindBuffer(GL_ARRAY_BUFFER, 0);
        drawGroup(_list.groups.front());
    }
    clean();
}

void Renderer::drawGroup(DrawList::Group& group)
{
    if (group.clipKind && group.queue.empty()) return;   // it was merged into another clip
    const GL::Target outer = GL::getTarget();
    if (group.stencil) drawGroup(_list.groups[group.stencil]);
    group.begin();
    for (const RenderCommand& command : group.queue) {
        if (command.type == QUADS && _run.quadCount &&
            _list.materials[_run.material] == _list.materials[command.material]) {
            _run.quadCount += command.quadCount;
            continue;
        }
        drawRun();
        switch (command.type) {
        case QUADS: _run = command; break;
        case FUNCTION: _list.functions[command.index](); break;
        case GROUP: drawGroup(_list.groups[command.index]); break;
        }
    }
    drawRun();
    group.end();
    GL::set(outer);
}

void Renderer::drawRun()
{
    if (!_run.quadCount) return;
    const DrawList::Material& material = _list.materials[_run.material];
    if (material.state) {
        material.state->apply(Mat4::IDENTITY);   // the corners are in world space already
        if (material.textColors) {
            setColor(*material.program, "u_textColor", material.textColors->text);
            setColor(*material.program, "u_effectColor", material.textColors->effect);
        }
    } else {
        material.program->use();
        material.program->setUniformsForBuiltins(Mat4::IDENTITY);
    }
    if (material.texture) material.texture->bind();
    else GL::bindTexture2D(0);
    GL::blendFunc(material.blend.src, material.blend.dst);
    drawQuads(_quadBuffer, _run.index, _run.quadCount);
    _run.quadCount = 0;
}

void Renderer::drawMesh(const MeshCommand& mesh)
{
    GL::Target target = GL::getTarget();
    if (mesh.cullFaceEnabled) {
        target.cullsFaces = true;
        target.culledFace =
            mesh.modelView.determinant() < 0 ? GL_FRONT : GL_BACK;   // mirroring reverses the winding order
    }
    if (mesh.depthTestEnabled) {
        target.depthTest = true;
        target.depthFunction = GL_LEQUAL;   // at equal depth, the later mesh is on top
    }
    const GL::Target outer = GL::set(target);
    if (mesh.texture) mesh.texture->bind();
    else GL::bindTexture2D(0);   // or the mesh would show the texture of the previous one
    GL::blendFunc(mesh.blendFunc.src, mesh.blendFunc.dst);
    bindBuffers(mesh.vertexBuffer, mesh.indexBuffer);
    pointAtVertices(mesh);
    mesh.glProgramState->setUniformVec4("u_color", mesh.displayColor);
    mesh.glProgramState->apply(mesh.modelView);
    glDrawElements(mesh.primitive, GLsizei(mesh.indexCount), mesh.indexFormat, nullptr);
    countCall(mesh.indexCount);
    bindBuffers(0, 0);
    GL::set(outer);
}

void Renderer::clean()
{
    _drawing = true;   // ignore commands from objects that are destroyed now
    _list.clear();
    _meshes.clear();
    _clips.deepest = 0;
    _drawing = false;
}

bool Renderer::checkVisibility(const Mat4& transform, const Size& size) const
{
    const float* m = transform.m;
    const Size& window = View::size;
    const float x = size.width / 2, y = size.height / 2, centerX = window.width / 2, centerY = window.height / 2;
    const float distanceX = std::fabs(m[0] * x + m[4] * y + m[12] - centerX);
    const float distanceY = std::fabs(m[1] * x + m[5] * y + m[13] - centerY);
    const bool isInWindow = distanceX < centerX + std::fabs(m[0] * x) + std::fabs(m[4] * y) &&
                            distanceY < centerY + std::fabs(m[1] * x) + std::fabs(m[5] * y);
    if (isInWindow) return true;   // as most nodes are, so the other questions come last
    const bool hasDepth = m[2] != 0 || m[6] != 0 || m[14] != 0;
    return hasDepth || _list.current().offscreen || !showsWindow(View::matrices.top(MATRIX_STACK_PROJECTION));
}

void Renderer::drawBatch(const BatchCommand& batch)
{
    if (!batch.glProgramState) return;
    batch.glProgramState->apply(batch.modelView);
    if (batch.texture) batch.texture->bind();
    GL::blendFunc(batch.blendFunc.src, batch.blendFunc.dst);
    batch.quads.draw(batch.firstQuad, batch.quadCount);
}

void Renderer::drawVertices(GLenum mode, std::span<const V3F_C4B_T2F> vertices)
{
    if (vertices.empty()) return;
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, vertices.size_bytes(), vertices.data(), GL_STREAM_DRAW);
    drawBuffer(mode, _vertexBuffer, std::ssize(vertices));
}

void Renderer::drawBuffer(GLenum mode, GLuint vertexBuffer, std::ptrdiff_t count)
{
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    pointAtVertices(0);
    glDrawArrays(mode, 0, GLsizei(count));
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    countCall(count);
}

void Renderer::drawQuads(GLuint vertexBuffer, std::ptrdiff_t first, std::ptrdiff_t count)
{
    bindBuffers(vertexBuffer, _quadIndices);
    for (; count > 0; first += quadsInCall, count -= quadsInCall) {
        const std::ptrdiff_t quads = std::min(count, quadsInCall);
        pointAtVertices(first * sizeof(V3F_C4B_T2F_Quad));
        if (_hasGPU) drawIndices(0, quads);
        else drawInPieces(quads);
        countCall(quads * indicesOfQuad);
    }
    bindBuffers(0, 0);
}

/// Without a GPU, the driver draws on its own threads, but starts only after a flush. So flush when enough quads are
/// waiting and more will follow. A flush takes time, so each one is for at least as many quads as all before it.
void Renderer::drawInPieces(std::ptrdiff_t quads)
{
    constexpr std::ptrdiff_t enough = 256, firstPiece = 1024;
    std::ptrdiff_t done = 0;
    while (done < quads) {
        if (_waitingQuads >= std::max(enough, _startedQuads)) {
            glFlush();
            _startedQuads += _waitingQuads;
            _waitingQuads = 0;
        }
        const std::ptrdiff_t piece = std::min(quads - done, std::max(firstPiece, _startedQuads));
        drawIndices(done, piece);
        done += piece;
        _waitingQuads += piece;
    }
}

void Renderer::countCall(std::ptrdiff_t vertices)
{
    ++_drawnBatches;
    _drawnVertices += vertices;
}

}
