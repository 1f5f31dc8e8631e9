#pragma once

namespace H3D {

enum class BlendMode { Replace, Blend, Add, AddBlended, Mult };
enum class DepthFunc { LessEqual, Less, Equal, Greater, GreaterEqual, Always };
enum class CullMode { Back, Front, None };

/// Blending, depth test, culling and masks.
struct RenderState {
    BlendMode blendMode = BlendMode::Replace;
    DepthFunc depthFunc = DepthFunc::LessEqual;
    CullMode cullMode = CullMode::None;
    bool depthTest = true;
    bool depthWrite = true;
    bool colorWrite = true;
    bool alphaToCoverage = false;

    bool operator==(const RenderState&) const = default;
};

}
