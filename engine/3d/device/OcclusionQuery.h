#pragma once

#include "engine/renderer/gl/GLName.h"

namespace H3D {

/// Asks the GPU whether any part of a drawing was visible. Needs RenderDevice::Caps::occQuery.
class OcclusionQuery {
public:
    /// Measures everything that is drawn during its lifetime. Does nothing if the query is null.
    class Scope {
    public:
        explicit Scope(OcclusionQuery* query);
        Scope(const Scope&) = delete;
        ~Scope();

    private:
        bool _measures;
    };

    bool wasHidden() const;   // in the last measurement; false before the first one

    unsigned lastFrame = 0;   // in which the renderer last used the query

private:
    static void generate(GLsizei count, GLuint* names);
    static void remove(GLsizei count, const GLuint* names);

    cc::GLName<generate, remove> _name;
    bool _hasResult = false;
};

}
