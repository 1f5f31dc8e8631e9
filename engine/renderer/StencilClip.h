#pragma once

namespace cc {

class Renderer;

/// Shows nodes only where others, the stencil, cover the screen:
///
///     StencilClip clip(renderer, globalZOrder);
///     ...visit the stencil
///     clip.beginContent();
///     ...visit what is to be clipped, while `clip` lives
///
/// Clips lie inside one another up to 8 deep; a deeper one changes nothing.
class StencilClip {
public:
    struct Options {
        bool inverted = false;      // show nodes where the stencil is not
        float alphaThreshold = 1;   // below 1: only pixels above it count, if an "AlphaTest" program draws them
    };
    /// What the clips of one frame share.
    struct Frame {
        int depth = 0, deepest = 0;      // of clips within clips, now and so far
        float visitedThreshold = 1;      // of the stencil that is being visited
        unsigned planes = 0, mark = 0;   // what the last stencil left where it was drawn; what it clips follows at once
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
