#pragma once

#include "engine/ui/Widget.h"
#include "engine/ui/rich/Flow.h"

namespace cc::ui {

/// Base of rich texts. All parts are in a single row, unless the widget has a size of its own: then the rows are as
/// wide as the widget. Changes are laid out before the next frame is drawn. A disabled rich text isn't drawn.
class RichWidget : public Widget {
public:
    void setVerticalSpace(float space);   // the space above each row, from the next layout on
    void formatText();

    void ignoreContentAdaptWithSize(bool ignore) override;
    void setAnchorPoint(const Vec2& anchorPoint) override;
    Size getVirtualRendererSize() const override { return _container->getContentSize(); }
    using Widget::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated) override;

protected:
    explicit RichWidget(Flow::Tags tags);

    void insertPart(RichPart* part, std::ptrdiff_t index);   // an index out of range means the nearest end
    void removePart(std::ptrdiff_t index);
    void removePart(RichPart* part);

    virtual void placeContainer() {}
    bool isTinted(const Node*) const override { return false; }   // the parts have their own colours
    void onSizeChanged() override;
    void copySpecialProperties(const Widget& model) override;

    static constexpr std::ptrdiff_t atEnd = std::numeric_limits<std::ptrdiff_t>::max();
    const RefPtr<Node> _container;

private:
    void markChanged(std::ptrdiff_t firstPart);
    void layOutParts();

    /// Copied by clone().
    struct Settings {
        float verticalSpace = 0;
    };

    struct Part {
        RefPtr<RichPart> part;
        Flow::PartNodes nodes{};
    };

    Flow _flow;
    std::vector<Part> _parts;
    std::ptrdiff_t _unchangedParts = 0;   // the number of parts, from the start, whose nodes can stay
    unsigned _changesSeen = 0;
    bool _formatDirty = true, _isFormatting = false;
    Settings _settings;
};

}
