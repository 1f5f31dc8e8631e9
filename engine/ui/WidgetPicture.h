#pragma once

#include "engine/2d/sprite/SpriteFrame.h"
#include "engine/ui/Widget.h"

namespace cc::ui {

/// One of the pictures that a widget shows: a sprite, or a nine-slice that keeps its corners when it is stretched. It is a
/// part of the widget, made when it is first needed.
class WidgetPicture {
public:
    WidgetPicture(Widget& widget, int localZOrder) : _widget(widget), _localZOrder(localZOrder) {}

    /// Keeps the picture that it has where there is no such file or frame.
    void load(const std::string& name, Widget::TextureResType type);
    void copy(const WidgetPicture& other);
    void remove();
    bool isLoaded() const { return _look.frame; }
    const Size& getSize() const { return _look.size; }   // of the picture itself
    Node* getNode();                                     // a Sprite, or a Scale9Sprite

    void setTextureRect(const Rect& rect);   // another part of the same texture; not for a nine-slice
    bool contains(const Vec2& worldPoint) const;

    void setScale9Enabled(bool enabled);
    bool isScale9Enabled() const { return _look.scale9Enabled; }
    void setCapInsets(const Rect& capInsets);
    const Rect& getCapInsets() const { return _look.capInsets; }

    // ---- how it is shown
    void setVisible(bool visible);
    void setColor(const Color3B& color);   // beside that of the widget, like the opacity
    const Color3B& getColor() const { return _look.color; }
    void setOpacity(std::uint8_t opacity);
    std::uint8_t getOpacity() const { return _look.opacity; }
    void fit();   // into the widget, flipped like it
    /// Centres it in a box, which it fills if it is stretched. A nine-slice always does.
    void fit(const Rect& box, bool isStretched);
    void setZoom(float zoom, float seconds = 0);          // is added to the scale
    void setShare(float share, bool fromRight = false);   // cuts it off at a part of its width

private:
    void show();
    void showShare();
    void place(float seconds = 0);

    Widget& _widget;
    int _localZOrder;
    RefPtr<Node> _node;
    /// What a copy takes over as it is.
    struct Look {
        RefPtr<SpriteFrame> frame;   // null while nothing is loaded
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
    float _share = 1;
    bool _fromRight = false;
};

}
