#pragma once

#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/ui/Widget.h"

namespace cc::ui {

/// An image of a widget, for example that of a pressed button. It is shown by a Sprite, or by a Scale9Sprite if it is a
/// nine-slice. This node is created when it is first needed.
class WidgetPicture {
public:
    WidgetPicture(Widget& widget, int localZOrder) : _widget(widget), _localZOrder(localZOrder) {}

    /// If the file or sprite frame is missing, the previous image stays.
    void load(const std::string& name, Widget::TextureResType type);
    void copy(const WidgetPicture& other);
    void remove();
    bool isLoaded() const { return _look.frame; }
    const Size& getSize() const { return _look.size; }   // the original size of the image
    Node* getNode();                                     // a Sprite or a Scale9Sprite

    void setTextureRect(const Rect& rect);   // shows another part of the texture; no effect on a nine-slice
    bool contains(const Vec2& worldPoint) const;

    void setScale9Enabled(bool enabled);
    bool isScale9Enabled() const { return _look.scale9Enabled; }
    void setCapInsets(const Rect& capInsets);
    const Rect& getCapInsets() const { return _look.capInsets; }

    // ---- appearance
    void setVisible(bool visible);
    void setColor(const Color3B& color);   // multiplied by that of the widget, like the opacity
    const Color3B& getColor() const { return _look.color; }
    void setOpacity(std::uint8_t opacity);
    std::uint8_t getOpacity() const { return _look.opacity; }
    void fit();   // adapts the image to the widget's size and flipping
    /// Centres the image in a box. If `isStretched`, the image fills the box. A nine-slice always does.
    void fit(const Rect& box, bool isStretched);
    void setZoom(float zoom, float seconds = 0);   // added to the scale
    /// Shows only this fraction of the width.
    void setFraction(float fraction, bool fromRight = false);

private:
    void show();
    void updateSpriteFrame();
    void updateNode(float seconds = 0);

    Widget& _widget;
    int _localZOrder;
    RefPtr<Node> _node;
    /// Copied by Widget::clone().
    struct Look {
        RefPtr<SpriteFrame> frame;   // null without an image
        Size size;
        bool scale9Enabled = false;
        Rect capInsets;
        Color3B color = Color3B::WHITE;
        std::uint8_t opacity = 255;
    };
    Look _look;

    Rect _box;
    bool _stretched = false;
    bool _flippedX = false, _flippedY = false;
    float _zoom = 0;
    float _fraction = 1;
    bool _fromRight = false;
};

}
