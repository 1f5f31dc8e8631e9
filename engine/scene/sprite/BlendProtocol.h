#pragma once

#include "engine/renderer/BlendFunc.h"

namespace cc {

/// Interface of nodes with a blend function.
class BlendProtocol {
public:
    virtual void setBlendFunc(const BlendFunc& blendFunc) { _blendFunc = blendFunc, _blendFuncSet = true; }
    virtual const BlendFunc& getBlendFunc() const { return _blendFunc; }

protected:
    ~BlendProtocol() = default;

    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    bool _blendFuncSet = false;   // the game has set the blend function, so new textures don't change it
};

}
