#include "platform/desktop/OffscreenSurface.h"

#include <EGL/eglext.h>
#include <GLES2/gl2.h>

namespace platform {

std::unique_ptr<OffscreenSurface> OffscreenSurface::create(int width, int height)
{
    std::unique_ptr<OffscreenSurface> surface(new OffscreenSurface(width, height));
    return surface->init() ? std::move(surface) : nullptr;
}

bool OffscreenSurface::init()
{
    _display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (!eglInitialize(_display, nullptr, nullptr)) return false;

    const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT,   //
        EGL_RED_SIZE, 8, EGL_GREEN_SIZE, 8, EGL_BLUE_SIZE, 8, EGL_ALPHA_SIZE, 8,                           //
        EGL_DEPTH_SIZE, 24, EGL_STENCIL_SIZE, 8, EGL_NONE};
    EGLConfig config;
    EGLint found = 0;
    if (!eglChooseConfig(_display, wanted, &config, 1, &found) || found == 0) return false;

    const EGLint size[] = {EGL_WIDTH, _width, EGL_HEIGHT, _height, EGL_NONE};
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
    _surface = eglCreatePbufferSurface(_display, config, size);
    eglBindAPI(EGL_OPENGL_ES_API);
    _context = eglCreateContext(_display, config, EGL_NO_CONTEXT, version);
    return eglMakeCurrent(_display, _surface, _surface, _context);
}

OffscreenSurface::~OffscreenSurface()
{
    eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroySurface(_display, _surface);   // not eglTerminate, which would also end the contexts of other surfaces
    eglDestroyContext(_display, _context);
}

void OffscreenSurface::makeCurrent() { eglMakeCurrent(_display, _surface, _surface, _context); }

void OffscreenSurface::present()
{
    glFinish();   // waits until the frame is drawn, as a window does
}

}
