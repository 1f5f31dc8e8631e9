#pragma once

#include "engine/renderer/Vertex.h"
#include "engine/scene/node/Layer.h"
#include "engine/scene/sprite/BlendProtocol.h"

namespace cc {

/// A rectangle of one colour.
class LayerColor : public Layer, public BlendProtocol {
public:
    static LayerColor* create() { return createWithInit<LayerColor>(); }
    static LayerColor* create(const Color4B& color);
    static LayerColor* create(const Color4B& color, float width, float height);
    bool init() override;   // transparent
    bool initWithColor(const Color4B& color);
    bool initWithColor(const Color4B& color, float width, float height);
    std::string getDescription() const override;

    void changeWidth(float width) { setContentSize({width, _contentSize.height}); }
    void changeHeight(float height) { setContentSize({_contentSize.width, height}); }
    void changeWidthAndHeight(float width, float height) { setContentSize({width, height}); }
    void setContentSize(const Size& contentSize) override;
    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

protected:
    void updateColor() override;

    V3F_C4B_T2F_Quad _quad;
};

}
