#pragma once

#include <GLES2/gl2.h>

namespace cc {

/// The blending factors for the new colour, and for the colour that is on the screen.
struct BlendFunc {
    GLenum src = GL_ONE, dst = GL_ZERO;
    bool operator==(const BlendFunc&) const = default;

    static const BlendFunc DISABLE, ALPHA_PREMULTIPLIED, ALPHA_NON_PREMULTIPLIED, ADDITIVE;
};
inline constexpr BlendFunc BlendFunc::DISABLE{GL_ONE, GL_ZERO},
    BlendFunc::ALPHA_PREMULTIPLIED{GL_ONE, GL_ONE_MINUS_SRC_ALPHA},
    BlendFunc::ALPHA_NON_PREMULTIPLIED{GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA}, BlendFunc::ADDITIVE{GL_SRC_ALPHA, GL_ONE};

}
