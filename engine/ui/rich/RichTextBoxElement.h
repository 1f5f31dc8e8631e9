#pragma once

#include "engine/math/Color.h"
#include "engine/ui/rich/Flow.h"

#include <functional>

namespace cc::ui {

/// A part of a RichTextBox.
class RichTextBoxElement : public RichPart {
public:
    std::string tag;
};

/// A text in a RichTextBox. If `outLine` or `underLineSize` is below 1, there is no outline or underline.
class RichTextBoxElementText : public RichTextBoxElement {
public:
    static RichTextBoxElementText* create(const std::string& text, const std::string& fontName, float fontSize);
    bool init(const std::string& text, const std::string& fontName, float fontSize);
    void addTo(Flow& flow) const override;

    // The callback gets the tag when the player taps the text. Without a callback, the text takes no touches.
    void setTouchCallBack(const std::function<void(std::string)>& callback, const std::string& tag);
    void setLinkUrl(const std::string& url);   // the text takes touches then, but a tap has no effect
    const std::function<void(std::string)>& getTouchCallBack() const { return _touchCallback; }
    const std::string& getLinkUrl() const { return _linkUrl; }

    std::string text;
    TextFont font{};
    Color3B color = Color3B::WHITE;
    std::uint8_t opacity = 255;
    Color4B textColor = Color4B::WHITE;
    int outLine = -1;
    Color4B outLineColor = Color4B::BLACK;
    bool shadow = false;
    int underLineSize = -1;
    Color4B underLineColor;   // if transparent, the text colour is used

private:
    std::string _linkUrl;
    std::function<void(std::string)> _touchCallback;
};

class RichTextBoxElementImage : public RichTextBoxElement {
public:
    static RichTextBoxElementImage* create(const std::string& file);
    bool init(const std::string& file);
    void addTo(Flow& flow) const override;

    Color3B color = Color3B::WHITE;
    std::uint8_t opacity = 255;

private:
    std::string _file;
};

class RichTextBoxElementCustomNode : public RichTextBoxElement {
public:
    static RichTextBoxElementCustomNode* create(Node* node);
    bool init(Node* node);
    void addTo(Flow& flow) const override;
    bool isShareable() const override { return false; }

    // Applied to the node only if the box is a single row, and only if they differ from these defaults.
    Color3B color = Color3B::BLACK;
    std::uint8_t opacity = 255;

private:
    RefPtr<Node> _node;
};

/// Starts a new row.
class RichTextBoxElementBR : public RichTextBoxElement {
public:
    static RichTextBoxElementBR* create() { return autoreleased<RichTextBoxElementBR>(); }
    void addTo(Flow& flow) const override
    {
        if (flow.isWrapping()) flow.startRow();
    }
};

}
