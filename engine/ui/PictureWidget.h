#pragma once

#include "engine/ui/WidgetPicture.h"

#include <vector>

namespace cc::ui {

/// Base of the widgets that show pictures. Some of them may become nine-slices, which fill the widget, so it stops
/// following their size.
class PictureWidget : public Widget {
public:
    virtual void setScale9Enabled(bool enabled);
    bool isScale9Enabled() const { return _scale9Enabled; }
    void ignoreContentAdaptWithSize(bool ignore) override;

protected:
    using Pictures = std::vector<WidgetPicture*>;
    explicit PictureWidget(const Pictures& pictures) : PictureWidget(pictures, pictures.size()) {}
    /// Only so many of them, the first ones, may become nine-slices.
    PictureWidget(const Pictures& pictures, std::size_t stretchable) : _pictures(pictures), _stretchable(stretchable) {}

    void load(WidgetPicture& picture, const std::string& name, TextureResType type);
    void copySpecialProperties(const Widget& model) override;

    const Pictures _pictures;

private:
    const std::size_t _stretchable;
    bool _scale9Enabled = false;
    bool _ignoredSizeBefore = true;   // comes back when the nine-slices are switched off
};

}
