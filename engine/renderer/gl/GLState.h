#pragma once

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

/// Caches the state of OpenGL, and calls OpenGL only for changes. If other code has changed one of these states
/// directly, call allResetToCache afterwards.
namespace cc::GL {

// Bits for enableVertexAttribs: the slots that every program binds.
enum VertexAttribFlag : unsigned {
    VERTEX_ATTRIB_FLAG_POSITION = 1,
    VERTEX_ATTRIB_FLAG_COLOR = 2,
    VERTEX_ATTRIB_FLAG_TEX_COORD = 4,
    VERTEX_ATTRIB_FLAG_POS_COLOR_TEX = 7
};

void useProgram(GLuint program);
void deleteProgram(GLuint program);
void blendFunc(GLenum source, GLenum destination);
void bindTexture2D(GLuint texture);
void bindTexture2DN(GLuint unit, GLuint texture);
void deleteTexture(GLuint texture);
void bindVAO(GLuint vao);
void enableVertexAttribs(unsigned flags);
inline void setProjectionMatrixDirty() {}   // nothing to do: programs read the matrix in each draw call

void allResetToCache();        // sends the cached state to OpenGL again
void invalidateStateCache();   // forgets the cached state

}
