#include "engine/ui/layout/Layout.h"

#include "engine/renderer/BoxClip.h"
#include "engine/ui/layout/arrange.h"

namespace cc::ui {

namespace {

constexpr int colorZOrder = -2, imageZOrder = -1;

constexpr Arrange arrangeFor(Layout::Type type)
{
    switch (type) {
    case Layout::Type::VERTICAL: return arrangeVertically;
    case Layout::Type::HORIZONTAL: return arrangeHorizontally;
    case Layout::Type::RELATIVE: return arrangeRelatively;
    default: return nullptr;
    }
}

}

Layout::Layout() : _image(*this, imageZOrder)
{
    setAnchorPoint(Vec2::ZERO);
    ignoreContentAdaptWithSize(false);
}

void Layout::copySpecialProperties(const Widget& model)
{
    auto& layout = static_cast<const Layout&>(model);
    _settings = layout._settings;
    updateColorLayer();
    _image.copy(layout._image);
}

// ---- arrangement

void Layout::setLayoutType(Type type)
{
    _settings.layoutType = type;
    for (Node* child : _children)
        if (auto* widget = dynamic_cast<Widget*>(child)) ensureLayoutParameter(*widget);
    requestDoLayout();
}

void Layout::ensureLayoutParameter(Widget& widget) const
{
    const bool isLinear = _settings.layoutType == Type::VERTICAL || _settings.layoutType == Type::HORIZONTAL;
    if (isLinear && !widget.findLayoutParameter<LinearLayoutParameter>())
        widget.setLayoutParameter(LinearLayoutParameter::create());
    if (_settings.layoutType == Type::RELATIVE && !widget.findLayoutParameter<RelativeLayoutParameter>())
        widget.setLayoutParameter(RelativeLayoutParameter::create());
}

void Layout::doLayout()
{
    if (!_layoutDirty) return;
    _layoutDirty = false;
    arrange();
}

void Layout::arrange()
{
    if (const Arrange arrange = arrangeFor(_settings.layoutType))
        arrange(getSize(), {_children.begin(), _children.end()});
}

void Layout::addChild(Node* child, int localZOrder, int tag)
{
    if (auto* widget = dynamic_cast<Widget*>(child)) ensureLayoutParameter(*widget);
    Widget::addChild(child, localZOrder, tag);
    requestDoLayout();
}

void Layout::removeChild(Node* child, bool cleanup)
{
    Widget::removeChild(child, cleanup);
    requestDoLayout();
}

void Layout::removeAllChildrenWithCleanup(bool cleanup)
{
    Widget::removeAllChildrenWithCleanup(cleanup);
    requestDoLayout();
}

void Layout::setSize(const Size& size)
{
    Widget::setSize(size);
    requestDoLayout();   // even if the size is the same, because the widgets may have changed their sizes
}

void Layout::sortAllChildren()
{
    Widget::sortAllChildren();
    doLayout();
}

void Layout::onEnter()
{
    Widget::onEnter();
    requestDoLayout();
}

void Layout::onSizeChanged()
{
    Widget::onSizeChanged();
    requestDoLayout();
}

// ---- background

void Layout::setBackGroundColor(const Color3B& start, const Color3B& end)
{
    _settings.startColor = start;
    setBackGround(_settings.endColor, end);
}

void Layout::updateColorLayer()
{
    const bool isSolid = _settings.colorType == BackGroundColorType::SOLID;
    if (!isSolid && _settings.colorType != BackGroundColorType::GRADIENT) {
        if (_colorLayer) removeProtectedChild(_colorLayer);
        _colorLayer = nullptr;
        return;
    }
    if (!_colorLayer) {
        _colorLayer = LayerGradient::create();
        addPart(_colorLayer, colorZOrder);
    }
    _colorLayer->setStartColor(isSolid ? _settings.color : _settings.startColor);
    _colorLayer->setEndColor(isSolid ? _settings.color : _settings.endColor);
    _colorLayer->setVector(_settings.colorVector);
    _colorLayer->setOpacity(_settings.colorOpacity);
    _colorLayer->setContentSize(getSize());
}

void Layout::setBackGroundImage(const std::string& name, TextureResType type)
{
    _image.load(name, type);
    markForFit();
}

void Layout::setBackGroundImageScale9Enabled(bool enabled)
{
    _image.setScale9Enabled(enabled);
    markForFit();
}

void Layout::fitRenderers()
{
    _image.fit({Vec2::ZERO, getSize()}, false);
    if (_colorLayer) _colorLayer->setContentSize(getSize());
}

// ---- drawing

void Layout::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    std::optional<BoxClip> clip;
    if (_settings.clippingEnabled) clip.emplace(renderer, _globalZOrder, transform, getSize());
    Widget::visitContent(renderer, transform, transformUpdated);
}

}
