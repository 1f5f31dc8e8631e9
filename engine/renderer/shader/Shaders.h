#pragma once

namespace cc {

// The files in glsl/, which the build puts into the program: ccPositionColor_vert is PositionColor.vert.
extern const char ccPositionTextureColor_vert[], ccPositionTextureColor_noMVP_vert[], ccPositionColor_vert[],
    ccPositionTexture_vert[], ccPosition_uColor_vert[], ccPositionColorLengthTexture_vert[], cc3D_PositionTex_vert[];
extern const char ccSeparateAlpha_frag[], ccPositionTextureColor_frag[], ccPositionTextureColorAlphaTest_frag[],
    ccPositionTextureColor_Palette_frag[], ccPositionColor_frag[], ccPositionTexture_frag[],
    ccPositionTexture_uColor_frag[], ccPositionTextureA8Color_frag[], ccPositionColorLengthTexture_frag[],
    ccLabelDistanceFieldNormal_frag[], ccLabelDistanceFieldGlow_frag[], ccLabelNormal_frag[], ccLabelOutline_frag[],
    cc3D_Color_frag[];

}
