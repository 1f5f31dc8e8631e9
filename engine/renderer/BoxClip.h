#pragma once

#include "engine/math/Geometry.h"
#include "engine/renderer/StencilClip.h"

#include <optional>

namespace cc {

/// Clips the nodes that are visited during its lifetime to a node's box. A box that isn't rotated needs only the
/// scissor test, which costs next to nothing.
class BoxClip {
public:
    BoxClip(Renderer* renderer, float globalZOrder, const Mat4& transform, const Size& size);
    BoxClip(const BoxClip&) = delete;
    ~BoxClip();

private:
    Renderer* _renderer;
    std::optional<StencilClip> _stencil;   // only for a rotated box
};

}
