#pragma once

#include "engine/scene/node/LayerGradient.h"
#include "engine/ui/Widget.h"
#include "engine/ui/WidgetPicture.h"

namespace cc::ui {

/// A panel. It can have a background, clip its children and arrange its widgets.
class Layout : public Widget, public ClippingArea {
public:
    enum class Type { ABSOLUTE, VERTICAL, HORIZONTAL, RELATIVE };
    enum class ClippingType { STENCIL, SCISSOR };
    enum class BackGroundColorType { NONE, SOLID, GRADIENT };

    static Layout* create() { return createWithInit<Layout>(); }
    Layout();
    std::string getDescription() const override { return "Layout"; }

    // ---- arrangement of the widgets, which happens before the layout is drawn
    virtual void setLayoutType(Type type);
    virtual Type getLayoutType() const { return _settings.layoutType; }
    void requestDoLayout() { _layoutDirty = true; }
    void doLayout();

    // ---- clipping
    virtual void setClippingEnabled(bool enabled) { _settings.clippingEnabled = enabled; }
    bool isClippingEnabled() const { return _settings.clippingEnabled; }
    void setClippingType(ClippingType type) { _settings.clippingType = type; }   // both types have the same effect
    ClippingType getClippingType() const { return _settings.clippingType; }
    bool showsChildrenAt(const Vec2& worldPoint) const override
    {
        return !_settings.clippingEnabled || hitTest(worldPoint);
    }

    // ---- background: a colour or a gradient, and an image in front of it
    void setBackGroundColorType(BackGroundColorType type) { setBackGround(_settings.colorType, type); }
    BackGroundColorType getBackGroundColorType() const { return _settings.colorType; }
    void setBackGroundColor(const Color3B& color) { setBackGround(_settings.color, color); }
    void setBackGroundColor(const Color3B& start, const Color3B& end);
    const Color3B& getBackGroundColor() const { return _settings.color; }
    const Color3B& getBackGroundStartColor() const { return _settings.startColor; }
    const Color3B& getBackGroundEndColor() const { return _settings.endColor; }
    /// The direction of the gradient.
    void setBackGroundColorVector(const Vec2& vector) { setBackGround(_settings.colorVector, vector); }
    const Vec2& getBackGroundColorVector() const { return _settings.colorVector; }
    void setBackGroundColorOpacity(std::uint8_t opacity) { setBackGround(_settings.colorOpacity, opacity); }
    std::uint8_t getBackGroundColorOpacity() const { return _settings.colorOpacity; }

    void setBackGroundImage(const std::string& name, TextureResType type = TextureResType::LOCAL);
    void removeBackGroundImage() { _image.remove(); }
    const Size& getBackGroundImageTextureSize() const { return _image.getSize(); }
    void setBackGroundImageScale9Enabled(bool enabled);
    bool isBackGroundImageScale9Enabled() const { return _image.isScale9Enabled(); }
    void setBackGroundImageCapInsets(const Rect& capInsets) { _image.setCapInsets(capInsets); }
    const Rect& getBackGroundImageCapInsets() const { return _image.getCapInsets(); }
    void setBackGroundImageColor(const Color3B& color) { _image.setColor(color); }
    const Color3B& getBackGroundImageColor() const { return _image.getColor(); }
    void setBackGroundImageOpacity(std::uint8_t opacity) { _image.setOpacity(opacity); }
    std::uint8_t getBackGroundImageOpacity() const { return _image.getOpacity(); }

    // ---- focus (Focus.cpp)
    /// Whether the focus goes from the last widget to the first one, and back.
    void setLoopFocus(bool loop) { _settings.loopFocus = loop; }
    bool isLoopFocus() const { return _settings.loopFocus; }
    /// Whether a widget in the layout gets the focus instead of the layout itself.
    void setPassFocusToChild(bool pass) { _settings.passFocusToChild = pass; }
    bool isPassFocusToChild() const { return _settings.passFocusToChild; }
    Widget* findNextFocusedWidget(FocusDirection direction, Widget* current) override;

    using Widget::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void setSize(const Size& size) override;
    void sortAllChildren() override;
    void onEnter() override;

protected:
    virtual void arrange();
    bool isTinted(const Node*) const override { return false; }   // the background has its own colours
    void fitRenderers() override;
    void onSizeChanged() override;
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;

private:
    template<class T> void setBackGround(T& setting, const T& value)
    {
        setting = value;
        updateColorLayer();
    }
    void updateColorLayer();
    void ensureLayoutParameter(Widget& widget) const;

    Layout* getLayoutParent() const { return dynamic_cast<Layout*>(_parent); }
    bool isFocusTarget(const Node* child) const;
    bool hasFocusTarget() const;
    Widget* passFocusToChild(FocusDirection direction, Widget* current);
    Widget* moveFocus(FocusDirection direction, Widget* current, int step);
    Widget* moveFocusToParent(FocusDirection direction, Widget* current);
    Widget* giveFocusTo(Widget* child, FocusDirection direction, Widget* current);

    /// Copied by clone().
    struct Settings {
        Type layoutType = Type::ABSOLUTE;
        bool clippingEnabled = false;
        ClippingType clippingType = ClippingType::STENCIL;
        bool loopFocus = false, passFocusToChild = true;
        BackGroundColorType colorType = BackGroundColorType::NONE;
        Color3B color = Color3B::WHITE, startColor = Color3B::WHITE, endColor = Color3B::WHITE;
        std::uint8_t colorOpacity = 255;
        Vec2 colorVector{0, -1};
    };

    Settings _settings;
    bool _layoutDirty = true;
    RefPtr<LayerGradient> _colorLayer;
    WidgetPicture _image;
};

}
