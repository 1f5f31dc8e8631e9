#pragma once

#include "engine/renderer/gl/GLName.h"

namespace H3D {

/// Asks the GPU whether anything of a drawing was seen. Only for a device that has such queries.
class OcclusionQuery {
public:
    /// Measures what is drawn while it lives, if there is a query.
    class Scope {
    public:
        explicit Scope(OcclusionQuery* query);
        Scope(const Scope&) = delete;
        ~Scope();

    private:
        bool _measures;
    };

    bool wasHidden() const;   // the last time; false before the first

    unsigned lastFrame = 0;   // in which the renderer asked

private:
    static void generate(GLsizei count, GLuint* names);
    static void remove(GLsizei count, const GLuint* names);

    cc::GLName<generate, remove> _name;
    bool _hasResult = false;
};

}
