#pragma once

#include "engine/2d/node/Node.h"
#include "engine/ui/text/TextFont.h"

#include <functional>
#include <limits>
#include <vector>

namespace cc::ui {

/// Puts nodes into rows, from the left to the right, and breaks texts where a row ends.
class Flow {
public:
    static constexpr float unlimited = std::numeric_limits<float>::infinity();   // a single row

    /// Makes the label for a part of a text. It may answer null.
    using Show = std::function<Node*(const std::string& part)>;
    enum class Tags { kept, numbered };   // numbered: ten for each row above, one for each node before

    explicit Flow(float rowWidth) : _rowWidth(rowWidth) {}
    bool isWrapping() const { return _rowWidth < unlimited; }

    void add(Node* node);
    /// A text that fits becomes one label, with its line feeds. Any other is broken at them and where rows end.
    void addText(const std::string& text, const TextFont& font, int outlineSize, const Show& show);
    void startRow();

    float getHeight(float space) const;
    /// Gives the nodes to a parent, the first row below `top`, with so much space above each. Answers their size.
    Size place(Node& parent, float top, float space, Tags tags) const;

private:
    using Row = std::vector<RefPtr<Node>>;
    struct Line {
        std::string text{};
        std::vector<float> widths;   // of its characters
    };

    bool fits(float width) const;
    void append(Node* node);
    void addLine(const Line& line, const Show& show);
    static float heightOf(const Row& row);

    const float _rowWidth;
    float _taken = 0;   // of the last row
    std::vector<Row> _rows = std::vector<Row>(1);
};

/// Something that a rich text can show.
class RichPart : public Ref {
public:
    virtual void addTo(Flow&) const {}
    virtual bool isShareable() const { return true; }   // with copies of the text
};

}
