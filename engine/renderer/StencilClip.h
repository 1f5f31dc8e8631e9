#pragma once

namespace cc {

class Renderer;

/// Draws nodes only where other nodes, the stencil, cover the screen:
///
///     StencilClip clip(renderer, globalZOrder);
///     ...visit the stencil
///     clip.beginContent();
///     ...visit the nodes to clip, then destroy `clip`
///
/// Up to 8 clips can be nested. Deeper ones don't clip anything.
class StencilClip {
public:
    struct Options {
        bool inverted = false;   // draw nodes outside the stencil instead
        /// If below 1, only pixels with a higher alpha belong to the stencil. Works for nodes with an "AlphaTest"
        /// program.
        float alphaThreshold = 1;
    };
    /// State that the clips of one frame share.
    struct Frame {
        int depth = 0, deepest = 0;   // nesting depth now, and its maximum in this frame
        float visitedThreshold = 1;   // alphaThreshold of the stencil that is being visited
        /// The stencil bits and their value that mark the last stencil. The nodes that it clips are drawn right after
        /// it.
        unsigned planes = 0, mark = 0;
    };
    StencilClip(Renderer* renderer, float globalZOrder, const Options& options);
    StencilClip(Renderer* renderer, float globalZOrder) : StencilClip(renderer, globalZOrder, Options()) {}
    StencilClip(const StencilClip&) = delete;
    ~StencilClip();
    void beginContent();

private:
    Renderer* _renderer;
    float _outerThreshold;
};

}
