#pragma once

#include "engine/2d/Node.h"
#include "engine/ui/text/TextFont.h"

#include <functional>
#include <limits>
#include <vector>

namespace cc::ui {

/// Puts nodes into rows, from the left to the right, and breaks texts where a row ends.
class Flow {
public:
    static constexpr float unlimited = std::numeric_limits<float>::infinity();   // a single row

    explicit Flow(float rowWidth) : _rowWidth(rowWidth) {}
    bool isWrapping() const { return _rowWidth < unlimited; }

    void add(Node* node);
    /// Asks `show` for the label of each part that the text is broken into. It may answer null.
    void addText(const std::string& text, const TextFont& font, int outlineSize,
        const std::function<Node*(const std::string& part)>& show);
    void startRow() { _rows.emplace_back(), _taken = 0; }

    /// Gives the nodes to a parent, the first row below `top`, with so much space above each. Answers their size.
    Size place(Node& parent, float top, float space) const;
    float getHeight(float space) const;

private:
    using Row = std::vector<RefPtr<Node>>;
    static float heightOf(const Row& row);
    bool isAtStart() const { return _rows.back().empty(); }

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
