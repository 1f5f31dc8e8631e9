#pragma once

#include "engine/ui/Widget.h"
#include "engine/ui/rich/Flow.h"

namespace cc::ui {

/// A part of a RichText.
class RichElement : public RichPart {
public:
    bool init(int tag, const Color3B& color, std::uint8_t opacity);

protected:
    void tint(Node* node) const;

    int _tag = 0;
    Color3B _color = Color3B::BLACK;
    std::uint8_t _opacity = 255;
};

class RichElementText : public RichElement {
public:
    static RichElementText* create(int tag, const Color3B& color, std::uint8_t opacity, const std::string& text,
        const std::string& fontName, float fontSize);
    bool init(int tag, const Color3B& color, std::uint8_t opacity, const std::string& text, const std::string& fontName,
        float fontSize);
    void addTo(Flow& flow) const override;

private:
    std::string _text;
    TextFont _font{};
};

class RichElementImage : public RichElement {
public:
    static RichElementImage* create(int tag, const Color3B& color, std::uint8_t opacity, const std::string& name,
        Widget::TextureResType type, float scale);   // takes as much space as without the scale
    bool init(int tag, const Color3B& color, std::uint8_t opacity, const std::string& name);
    void addTo(Flow& flow) const override;

private:
    std::string _name;
    Widget::TextureResType _type = Widget::TextureResType::LOCAL;
    float _scale = 1;
};

class RichElementCustomNode : public RichElement {
public:
    static RichElementCustomNode* create(int tag, const Color3B& color, std::uint8_t opacity, Node* node);
    bool init(int tag, const Color3B& color, std::uint8_t opacity, Node* node);
    void addTo(Flow& flow) const override;
    bool isShareable() const override { return false; }

private:
    RefPtr<Node> _node;
};

}
