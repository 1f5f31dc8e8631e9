#pragma once

#include "engine/2d/node/LayerColor.h"
#include "engine/text/TextEditor.h"
#include "engine/text/TextFont.h"

#include <string>

namespace cc {

/// A line of text, or its rows, cut off at the edges of the node. While it has a caret, that stays in sight. Where a label
/// shows the text, it adds only the caret and what is marked. Places are counted in UTF-16 units.
class TextLine : public Node {
public:
    static TextLine* create() { return createWithInit<TextLine>(); }
    bool init() override;

    void setText(const std::u16string& text);
    void setBoxes(std::vector<Rect> boxes);   // of the units, as another label shows them; none to show the text itself
    void setFont(const TextFont& font);
    void setRows(float width, TextHAlignment alignment);   // 0 for a single one
    void setTextColor(const Color3B& color);

    void show(const TextEditor& editor, bool hasCaret);   // and tells input methods where the caret is
    void removeCaret();
    static constexpr float caretWidth = 2;
    const Size& getTextSize() const { return _textSize; }
    std::size_t getPlaceAt(const Vec2& point) const;   // the nearest one

    void setContentSize(const Size& size) override;

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    using Range = TextEditor::Range;

    void setCaret(std::size_t place, const Range& selected, const Range& composed);
    void placeInputMethod() const;
    Rect getBox(std::size_t place) const;
    void locate();
    void show();
    void showLine();
    void showRows();
    void mark(Node& bars, const Range& range, float height) const;
    void blink(float delta);

    TextFont _font{"Helvetica", 12};
    std::u16string _text;
    std::vector<Rect> _boxes, _own;   // _own: the units in its own label, from the lower left corner of the text
    Size _textSize;
    float _rowWidth = 0;   // 0 for a single row
    float _scroll = 0;     // how much of the text lies to the left of the node, or above it
    bool _hasCaret = false;
    std::size_t _caretPlace = 0;
    Range _selected{}, _composed{};
    RefPtr<Label> _label;
    RefPtr<LayerColor> _caret;
    RefPtr<Node> _selection, _underline;   // a bar for each row
};

}
