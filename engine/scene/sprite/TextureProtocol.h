#pragma once

#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/sprite/BlendProtocol.h"

namespace cc {

/// Interface of nodes that show a texture.
class TextureProtocol : public BlendProtocol {
public:
    virtual void setTexture(Texture2D* texture) = 0;
    virtual Texture2D* getTexture() const = 0;

protected:
    ~TextureProtocol() = default;
    void updateBlendFunc(const Texture2D* texture)
    {
        if (!_blendFuncSet) _blendFunc = blendFor(texture);
    }
};

}
