#pragma once

#include "engine/ui/rich/RichTextBoxElement.h"
#include "engine/ui/rich/RichWidget.h"

namespace cc::ui {

/// Shows a text with markup. `<size=30>`, `<fontname="mine.ttf">`, `<color=FF8000FF>`, `<outline=2=000000FF>`,
/// `<shadow>`, `<u>` and `<link="x">` apply until they are closed, for example by `</u>`. `</color>` restores white.
/// `<img="star.png">` and `<br>` need no closing tag. Set the anchor point of the box to (0, 0): with any other anchor
/// point, the text is shifted out of the box.
class RichTextBox : public RichWidget {
public:
    static RichTextBox* create() { return createWithInit<RichTextBox>(); }
    static RichTextBox* create(
        const std::string& markup, const std::string& fontFile, float fontSize, const Size& size);
    RichTextBox() : RichWidget(Flow::Tags::kept) {}
    bool initWithStr(const std::string& markup, const std::string& fontFile, float fontSize, const Size& size);
    std::string getDescription() const override { return "RichTextBox"; }

    void pushBackElement(RichTextBoxElement* element) { insertPart(element, atEnd); }
    void insertElement(RichTextBoxElement* element, int index) { insertPart(element, index); }
    void removeElement(int index) { removePart(index); }
    void removeElement(RichTextBoxElement* element) { removePart(element); }
    void setTouchPriority(int priority) { _touchPriority = priority; }   // has no effect any more
    int getTouchPriority() const { return _touchPriority; }

    bool hitTest(const Vec2& worldPoint) const override { return findLink(worldPoint); }
    void onTouchEnded(Touch* touch, Event* event) override;

protected:
    Widget* createCloneInstance() const override { return create(); }

private:
    const RichTextBoxElementText* findLink(const Vec2& worldPoint) const;

    int _touchPriority = -1;
};

}
