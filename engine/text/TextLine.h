#pragma once

#include "engine/2d/node/LayerColor.h"
#include "engine/text/TextEditor.h"
#include "engine/text/TextFont.h"

#include <string>

namespace cc {

/// One line of text, cut off at the edges of the node. While it has a caret, that stays in sight. Places are counted in
/// UTF-16 units.
class TextLine : public Node {
public:
    static TextLine* create() { return createWithInit<TextLine>(); }
    bool init() override;

    void setText(const std::u16string& text);
    void setFont(const TextFont& font);
    void setTextColor(const Color3B& color);

    void show(const TextEditor& editor, bool hasCaret);   // and tells input methods where the caret is
    void removeCaret();
    static constexpr float caretWidth = 2;
    float getTextWidth() const { return _ends.empty() ? 0 : _ends.back(); }
    float getTextHeight() const { return _label->getContentSize().height; }
    std::size_t getPlaceAt(float x) const;   // the nearest one

    void setContentSize(const Size& size) override;

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    using Range = TextEditor::Range;

    void setCaret(std::size_t place, const Range& selected, const Range& composed);
    void placeInputMethod() const;
    float getX(std::size_t place) const;
    void show();
    void blink(float delta);

    TextFont _font{"Helvetica", 12};
    std::u16string _text;
    std::vector<float> _ends;   // of its units, from the start of the text
    float _scroll = 0;          // how much of the text lies to the left of the node
    bool _hasCaret = false;
    std::size_t _caretPlace = 0;
    Range _selected{}, _composed{};
    RefPtr<Label> _label;
    RefPtr<LayerColor> _caret, _selection, _underline;
};

}
