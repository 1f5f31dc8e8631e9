#pragma once

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine/scene/node/Node.h"
#include "engine/text/TextFont.h"

#include <limits>
#include <span>
#include <vector>

namespace cc::ui {

class RichPart;

/// A text with its font, colours and effects. A size below 1 means that there is no outline or underline.
struct RichLook {
    std::string text{};
    TextFont font{};
    Color3B color = Color3B::WHITE;
    std::uint8_t opacity = 255;
    Color4B textColor = Color4B::WHITE;
    int outlineSize = 0;
    Color4B outlineColor = Color4B::BLACK;
    bool shadow = false;
    int underlineSize = 0;
    Color4B underlineColor{};
    const RichPart* link = nullptr;   // the part that gets the taps on this text

    bool operator==(const RichLook&) const = default;
};

/// Arranges nodes in rows, from left to right, and breaks texts that don't fit. Rows are kept, so the cost of appending
/// a part doesn't depend on the number of parts.
class Flow {
public:
    /// The row width that puts all nodes into a single row.
    static constexpr float unlimited = std::numeric_limits<float>::infinity();

    struct Position {
        std::size_t row = 0, node = 0;
        float usedWidth = 0;   // the width that is used in the row
    };
    /// The nodes that were made for a part. They are used again until something changes for the part.
    struct PartNodes {
        RichLook look{};
        float rowWidth = -1, usedWidth = 0;   // total and used width of the row where the part begins
        std::vector<RefPtr<Node>> nodes{};    // null marks the start of a row
        Position end{};
    };
    enum class Tags { kept, numbered };   // numbered: 10 times the row, plus the index in the row

    explicit Flow(Tags tags) : _tags(tags) {}
    bool isWrapping() const { return _rowWidth < unlimited; }

    /// Removes all nodes after this position. The row width can change only if the position is the start of the flow.
    void rewind(const Position& position, float rowWidth);
    void add(RichPart& part, PartNodes& partNodes);
    void remove(const PartNodes& partNodes);   // layOut() removes the nodes from their parent
    // Called by RichPart::addTo, for the part that is being added:
    void add(Node* node);   // may be null
    /// A text that fits into the row becomes one label, even if it contains line feeds. Any other text is broken at
    /// line feeds and at the ends of rows.
    void addText(const RichLook& look);
    /// Calls `make`, or returns the node that it has made for this part before with the same name and row width. The
    /// result may be null.
    template<class Make> Node* makeOnce(const std::string& name, Make make)
    {
        if (_current->nodes.empty() || _current->rowWidth != _rowWidth || _current->look.text != name)
            replaceNodes({.look = {.text = name}, .rowWidth = _rowWidth, .nodes = {RefPtr<Node>(make())}});
        return _current->nodes.front();
    }
    void startRow();

    Size getLastRowSize() const { return {_usedWidth, heightOf(_rows.back())}; }
    /// Adds the nodes to the parent and positions them. The first row is below `top`, and there is this `space` above
    /// each row.
    void layOut(Node& parent, float top, float space);

private:
    struct Row {
        std::vector<RefPtr<Node>> nodes{};
        float bottom = 0;
    };
    struct Line {
        std::string text{};
        std::vector<float> widths{};   // of the code points
        std::vector<bool> breaks{};    // see findBreaks
    };

    void replaceNodes(PartNodes partNodes);
    bool fits(float width) const;
    void append(Node* node);
    void breakText(const RichLook& look);
    void addLine(const Line& line, const RichLook& look);
    std::size_t countWithin(std::string_view text, std::span<const float> widths) const;
    static float heightOf(const Row& row);

    const Tags _tags;
    float _rowWidth = unlimited;
    float _usedWidth = 0;   // the width that is used in the last row
    std::vector<Row> _rows = std::vector<Row>(1);
    std::size_t _firstNewRow = 0;
    std::vector<RefPtr<Node>> _removed;
    PartNodes* _current = nullptr;   // the nodes of the part that is being added
};

/// A part of a rich text: a text, an image or another node.
class RichPart : public Ref {
public:
    virtual void addTo(Flow&) const {}
    virtual bool isShareable() const { return true; }   // whether copies of the rich text can use the same part

    // Counts changes of visible parts. A rich text lays out all its parts again only if this number has changed.
    void markChanged()
    {
        if (_isShown) ++s_changes;
        _isShown = false;
    }
    void markShown() { _isShown = true; }
    static unsigned getChanges() { return s_changes; }

private:
    inline static unsigned s_changes = 0;
    bool _isShown = false;
};

}
