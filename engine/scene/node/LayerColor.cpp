#include "engine/scene/node/LayerColor.h"

#include "engine/base/StringUtils.h"
#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"

namespace cc {

LayerColor* LayerColor::create(const Color4B& color)
{
    return cc::create<LayerColor>([&](LayerColor& layer) { return layer.initWithColor(color); });
}

LayerColor* LayerColor::create(const Color4B& color, float width, float height)
{
    return cc::create<LayerColor>([&](LayerColor& layer) { return layer.initWithColor(color, width, height); });
}

bool LayerColor::init() { return initWithColor(Color4B()); }

bool LayerColor::initWithColor(const Color4B& color)
{
    const Size size = View::size;
    return initWithColor(color, size.width, size.height);
}

bool LayerColor::initWithColor(const Color4B& color, float width, float height)
{
    _blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    _displayedColor = _realColor = Color3B(color);
    _displayedOpacity = _realOpacity = color.a;
    updateColor();
    setContentSize({width, height});
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(GLProgram::SHADER_NAME_POSITION_COLOR_NO_MVP));
    return true;
}

std::string LayerColor::getDescription() const { return StringUtils::format("<LayerColor | Tag = %d>", _tag); }

void LayerColor::setContentSize(const Size& contentSize)
{
    _quad.tl.vertices.y = _quad.tr.vertices.y = contentSize.height;
    _quad.tr.vertices.x = _quad.br.vertices.x = contentSize.width;
    Layer::setContentSize(contentSize);
}

void LayerColor::updateColor()
{
    const Color4B color(_displayedColor, _displayedOpacity);
    for (auto* corner : {&_quad.tl, &_quad.bl, &_quad.tr, &_quad.br}) corner->colors = color;
}

void LayerColor::draw(Renderer* renderer, const Mat4& transform, bool)
{
    if (!renderer->checkVisibility(transform, _contentSize)) return;
    // The depth is applied twice, here and in the transform. Existing games are tuned to that.
    for (auto* corner : {&_quad.tl, &_quad.bl, &_quad.tr, &_quad.br}) corner->vertices.z = _positionZ;
    renderer->addCommand(QuadCommand{
        .globalOrder = _globalZOrder,
        .glProgramState = _glProgramState,
        .blendFunc = _blendFunc,
        .quads = {&_quad, 1},
        .modelView = transform,
    });
}

}
