#pragma once

#include "engine/math/Geometry.h"
#include "engine/renderer/StencilClip.h"

#include <optional>

namespace cc {

/// Shows what is visited during its life only inside of a node's box. One that stands upright on the screen costs next to
/// nothing.
class BoxClip {
public:
    BoxClip(Renderer* renderer, float globalZOrder, const Mat4& transform, const Size& size);
    BoxClip(const BoxClip&) = delete;
    ~BoxClip();

private:
    Renderer* _renderer;
    std::optional<StencilClip> _stencil;   // for a turned box
};

}
