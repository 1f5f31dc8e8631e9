#pragma once

#include "engine/2d/node/Node.h"
#include "engine/math/Color.h"
#include "engine/text/TextFont.h"

#include <limits>
#include <span>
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

/// Puts nodes into rows, from the left to the right, and breaks texts where a row ends. The rows stay, so that a part that
/// is added at the end costs the same however many there are.
class Flow {
public:
    static constexpr float unlimited = std::numeric_limits<float>::infinity();   // a single row

    struct Place {
        std::size_t row = 0, node = 0;
        float taken = 0;   // of the row
    };
    /// What a part has been shown as. It stays the same as long as nothing changes for the part.
    struct Shown {
        RichLook look{};
        float rowWidth = -1, taken = 0;      // of the row in which it begins
        std::vector<RefPtr<Node>> nodes{};   // null where a row starts
        Place end{};
    };
    enum class Tags { kept, numbered };   // numbered: ten for each row above, one for each node before

    explicit Flow(Tags tags) : _tags(tags) {}
    bool isWrapping() const { return _rowWidth < unlimited; }

    /// Forgets what stands behind the end of a part, or all. Only then the width may be another one.
    void goBackTo(const Place& place, float rowWidth);
    void add(RichPart& part, Shown& shown);
    void remove(const Shown& shown);   // from the parent, when the others are placed
    // For the part that is being added:
    void add(Node* node);   // may be null
    /// A text that fits becomes one label, with its line feeds. Any other is broken at them and where rows end.
    void addText(const RichLook& look);
    /// What the function has made for this part before, under the same name, or makes now: it may be null.
    template<class Make> Node* makeOnce(const std::string& name, Make make)
    {
        if (_shown->nodes.empty() || _shown->rowWidth != _rowWidth || _shown->look.text != name)
            replaceShown({.look = {.text = name}, .rowWidth = _rowWidth, .nodes = {RefPtr<Node>(make())}});
        return _shown->nodes.front();
    }
    void startRow();

    Size getLastRowSize() const { return {_taken, heightOf(_rows.back())}; }
    /// Gives a parent the nodes, the first row below `top`, with so much space above each.
    void place(Node& parent, float top, float space);

private:
    struct Row {
        std::vector<RefPtr<Node>> nodes{};
        float bottom = 0;
    };
    struct Line {
        std::string text{};
        std::vector<float> widths;   // of its characters
    };

    void replaceShown(Shown shown);
    bool fits(float width) const;
    void append(Node* node);
    void breakText(const RichLook& look);
    void addLine(const Line& line, const RichLook& look);
    std::size_t countWithin(std::string_view text, std::span<const float> widths) const;
    static float heightOf(const Row& row);

    const Tags _tags;
    float _rowWidth = unlimited;
    float _taken = 0;   // of the last row
    std::vector<Row> _rows = std::vector<Row>(1);
    std::size_t _firstNewRow = 0;
    std::vector<RefPtr<Node>> _removed;
    Shown* _shown = nullptr;   // of the part that is being added
};

/// Something that a rich text can show.
class RichPart : public Ref {
public:
    virtual void addTo(Flow&) const {}
    virtual bool isShareable() const { return true; }   // with copies of the text

    // Texts don't look at all their parts when one is added. They do once any that is shown has changed.
    void markChanged() { s_changes += std::exchange(_isShown, false); }
    void markShown() { _isShown = true; }
    static unsigned getChanges() { return s_changes; }

private:
    inline static unsigned s_changes = 0;
    bool _isShown = false;
};

}
