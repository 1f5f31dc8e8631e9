#pragma once

#include "engine/scene/node/LayerColor.h"
#include "engine/text/TextEditor.h"
#include "engine/text/TextFont.h"

#include <string>

namespace cc {

/// Shows a text that is being edited, with its caret and selection. It scrolls to keep the caret visible, and hides the
/// parts outside of the node. If a label shows the text, the node draws only the caret and the selection. Indices count
/// UTF-16 units.
class TextLine : public Node {
public:
    static TextLine* create() { return createWithInit<TextLine>(); }
    bool init() override;

    void setText(const std::u16string& text);
    /// The box of each UTF-16 unit in the label that shows the text. Without boxes, this node shows the text itself.
    void setBoxes(std::vector<Rect> boxes);
    void setFont(const TextFont& font);
    void setRows(float width, TextHAlignment alignment);   // width 0 for a single row
    void setTextColor(const Color3B& color);

    void show(const TextEditor& editor, bool hasCaret);   // also reports the caret's position to input methods
    void removeCaret();
    static constexpr float caretWidth = 2;
    const Size& getTextSize() const { return _textSize; }
    std::size_t getIndexAt(const Vec2& point) const;   // nearest to the point

    void setContentSize(const Size& size) override;

protected:
    void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    using Range = TextEditor::Range;

    void setCaret(std::size_t index, const Range& selected, const Range& composed);
    void placeInputMethod() const;
    Rect getBox(std::size_t index) const;
    void locate();
    void show();
    void showLine();
    void showRows();
    void mark(Node& bars, const Range& range, float height) const;
    void blink(float delta);

    TextFont _font{"Helvetica", 12};
    std::u16string _text;
    std::vector<Rect> _boxes;   // of the units in the label that shows the text
    std::vector<Rect> _own;     // of the units in this node's own label, from the lower left corner of the text
    Size _textSize;
    float _rowWidth = 0;   // 0 for a single row
    float _scroll = 0;     // how much of the text is hidden to the left of the node, or above it
    bool _hasCaret = false;
    std::size_t _caretIndex = 0;
    Range _selected{}, _composed{};
    RefPtr<Label> _label;
    RefPtr<LayerColor> _caret;
    RefPtr<Node> _selection, _underline;   // a bar for each row
};

}
