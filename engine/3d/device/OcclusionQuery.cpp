#include "engine/3d/device/OcclusionQuery.h"

#include <EGL/egl.h>
#include <GLES2/gl2ext.h>

namespace H3D {

namespace {

/// Extension functions aren't linked, but looked up in the driver.
struct Functions {
    PFNGLGENQUERIESEXTPROC generate = PFNGLGENQUERIESEXTPROC(eglGetProcAddress("glGenQueriesEXT"));
    PFNGLDELETEQUERIESEXTPROC remove = PFNGLDELETEQUERIESEXTPROC(eglGetProcAddress("glDeleteQueriesEXT"));
    PFNGLBEGINQUERYEXTPROC begin = PFNGLBEGINQUERYEXTPROC(eglGetProcAddress("glBeginQueryEXT"));
    PFNGLENDQUERYEXTPROC end = PFNGLENDQUERYEXTPROC(eglGetProcAddress("glEndQueryEXT"));
    PFNGLGETQUERYOBJECTUIVEXTPROC get = PFNGLGETQUERYOBJECTUIVEXTPROC(eglGetProcAddress("glGetQueryObjectuivEXT"));
};

const Functions& queries()
{
    static const Functions functions;
    return functions;
}

}

OcclusionQuery::Scope::Scope(OcclusionQuery* query) : _measures(query)
{
    if (!query) return;
    queries().begin(GL_ANY_SAMPLES_PASSED_EXT, query->_name);
    query->_hasResult = true;
}

OcclusionQuery::Scope::~Scope()
{
    if (_measures) queries().end(GL_ANY_SAMPLES_PASSED_EXT);
}

bool OcclusionQuery::wasHidden() const
{
    GLuint wasSeen = true;
    if (_hasResult) queries().get(_name, GL_QUERY_RESULT_EXT, &wasSeen);
    return !wasSeen;
}

void OcclusionQuery::generate(GLsizei count, GLuint* names) { queries().generate(count, names); }

void OcclusionQuery::remove(GLsizei count, const GLuint* names) { queries().remove(count, names); }

}
