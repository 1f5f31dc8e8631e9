#pragma once

#include "engine/2d/drawing/RenderTexture.h"

namespace cc {

/// Creates a texture for the whole window, with one pixel for each pixel of the screen, so that it can replace the
/// window without a visible difference.
RenderTexture* createWindowPicture();

}
