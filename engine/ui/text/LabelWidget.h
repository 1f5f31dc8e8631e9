#pragma once

#include "engine/text/TextFont.h"
#include "engine/ui/Widget.h"

namespace cc::ui {

/// Base of widgets that show a text. They are as large as the text, or stretch it to the size that was set.
class LabelWidget : public Widget {
public:
    virtual void setString(const std::string& text);
    virtual const std::string& getString() const { return _label->getString(); }
    int getStringLength() const { return int(_label->getStringLength()); }

    Node* getVirtualRenderer() override { return _label; }
    Size getVirtualRendererSize() const override { return _label->getContentSize(); }

protected:
    explicit LabelWidget(Label* label = Label::create());

    void fitRenderers() override;
    virtual Vec2 getLabelScale() const;   // without flipping
    void copySpecialProperties(const Widget& model) override;

    const RefPtr<Label> _label;
};

}
