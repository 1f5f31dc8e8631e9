#pragma once

#include "engine/2d/drawing/RenderTexture.h"

namespace cc {

/// A texture into which the whole window is drawn, with a pixel for each one of the screen: its picture can take the
/// place of the window unnoticed.
RenderTexture* createWindowPicture();

}
