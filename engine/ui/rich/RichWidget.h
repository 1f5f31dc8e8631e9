#pragma once

#include "engine/ui/Widget.h"
#include "engine/ui/rich/Flow.h"

namespace cc::ui {

/// Base of the rich texts: a row of parts, or rows as wide as the widget when that has a size of its own. What has changed
/// is laid out when it is next drawn, which it is only while it is enabled.
class RichWidget : public Widget {
public:
    void setVerticalSpace(float space);   // above each row; counts from the next layout on
    void formatText();

    void ignoreContentAdaptWithSize(bool ignore) override;
    void setAnchorPoint(const Vec2& anchorPoint) override;
    Size getVirtualRendererSize() const override { return _container->getContentSize(); }
    using Widget::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated) override;

protected:
    explicit RichWidget(Flow::Tags tags);

    void insertPart(RichPart* part, std::ptrdiff_t index);   // at an end, for an index beyond it
    void removePart(std::ptrdiff_t index);
    void removePart(RichPart* part);

    virtual void placeContainer() {}
    bool isTinted(const Node*) const override { return false; }   // its parts have colours of their own
    void onSizeChanged() override;
    void copySpecialProperties(const Widget& model) override;

    static constexpr std::ptrdiff_t atEnd = std::numeric_limits<std::ptrdiff_t>::max();
    const RefPtr<Node> _container;

private:
    void markChanged(std::ptrdiff_t firstPart);
    void layOutParts();

    struct Part {
        RefPtr<RichPart> part;
        Flow::Shown shown{};
    };

    Flow _flow;
    std::vector<Part> _parts;
    std::ptrdiff_t _settled = 0;   // so many parts will stay as they are shown
    unsigned _changesSeen = 0;
    bool _formatDirty = true, _isFormatting = false;
    float _verticalSpace = 0;
};

}
