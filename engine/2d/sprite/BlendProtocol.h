#pragma once

#include "engine/math/Color.h"

namespace cc {

/// What a node that is mixed with its background has beside Node.
class BlendProtocol {
public:
    virtual void setBlendFunc(const BlendFunc& blendFunc) { _blendFunc = blendFunc, _blendFuncSet = true; }
    virtual const BlendFunc& getBlendFunc() const { return _blendFunc; }

protected:
    ~BlendProtocol() = default;

    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    bool _blendFuncSet = false;   // by hand: a new texture leaves it alone
};

}
