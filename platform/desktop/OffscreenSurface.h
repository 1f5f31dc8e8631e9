#pragma once

#include "platform/desktop/DesktopSurface.h"

#include <EGL/egl.h>

namespace platform {

/// An image in memory, for machines without a display and for tests.
class OffscreenSurface : public DesktopSurface {
public:
    static std::unique_ptr<OffscreenSurface> create(int width, int height);   // null if EGL fails
    ~OffscreenSurface() override;

    void makeCurrent() override;
    void present() override;

private:
    using DesktopSurface::DesktopSurface;
    bool init();

    EGLDisplay _display = EGL_NO_DISPLAY;
    EGLSurface _surface = EGL_NO_SURFACE;
    EGLContext _context = EGL_NO_CONTEXT;
};

}
