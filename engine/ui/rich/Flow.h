#pragma once

#include "engine/2d/node/Node.h"
#include "engine/math/Color.h"
#include "engine/text/TextFont.h"

#include <limits>
#include <vector>

namespace cc::ui {

class RichPart;

/// A text, and all that tells how it looks. Sizes below 1 mean that there is no outline or underline.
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
    const RichPart* link = nullptr;   // whom a tap on it is for

    bool operator==(const RichLook&) const = default;
};

/// Puts nodes into rows, from the left to the right, and breaks texts where a row ends.
class Flow {
public:
    static constexpr float unlimited = std::numeric_limits<float>::infinity();   // a single row

    /// What a part has been shown as. It stays the same as long as nothing changes for the part.
    struct Shown {
        RichLook look{};
        float rowWidth = -1, taken = 0;      // of the row in which it begins
        std::vector<RefPtr<Node>> nodes{};   // null where a row starts
    };
    enum class Tags { kept, numbered };   // numbered: ten for each row above, one for each node before

    explicit Flow(float rowWidth) : _rowWidth(rowWidth) {}
    bool isWrapping() const { return _rowWidth < unlimited; }

    void add(const RichPart& part, Shown& shown);
    // For the part that is being added:
    void add(Node* node);
    /// A text that fits becomes one label, with its line feeds. Any other is broken at them and where rows end.
    void addText(const RichLook& look);
    /// What the function has made for this part before, or makes now: it may be null.
    template<class Make> Node* makeOnce(Make make)
    {
        if (_shown->nodes.empty() || _shown->rowWidth != _rowWidth)
            *_shown = {.rowWidth = _rowWidth, .nodes = {RefPtr<Node>(make())}};
        return _shown->nodes.front();
    }
    void startRow();

    float getHeight(float space) const;
    /// Gives a parent these nodes and no others, the first row below `top`, with so much space above each. Answers their
    /// size.
    Size place(Node& parent, float top, float space, Tags tags) const;

private:
    using Row = std::vector<RefPtr<Node>>;
    struct Line {
        std::string text{};
        std::vector<float> widths;   // of its characters
    };

    bool fits(float width) const;
    void append(Node* node);
    void breakText(const RichLook& look);
    void addLine(const Line& line, const RichLook& look);
    static float heightOf(const Row& row);

    const float _rowWidth;
    float _taken = 0;   // of the last row
    std::vector<Row> _rows = std::vector<Row>(1);
    Shown* _shown = nullptr;   // of the part that is being added
};

/// Something that a rich text can show.
class RichPart : public Ref {
public:
    virtual void addTo(Flow&) const {}
    virtual bool isShareable() const { return true; }   // with copies of the text
};

}
