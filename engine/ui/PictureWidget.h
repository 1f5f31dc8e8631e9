#pragma once

#include "engine/ui/WidgetPicture.h"

#include <array>

namespace cc::ui {

/// Base of the widgets whose pictures may become nine-slices. Those fill the widget, so it stops following their size.
class PictureWidget : public Widget {
public:
    virtual void setScale9Enabled(bool enabled);
    bool isScale9Enabled() const { return _scale9Enabled; }
    void ignoreContentAdaptWithSize(bool ignore) override;

protected:
    using Pictures = std::array<WidgetPicture*, 3>;   // some may be null
    explicit PictureWidget(const Pictures& pictures) : _pictures(pictures) {}

    void load(WidgetPicture& picture, const std::string& name, TextureResType type);
    void copySpecialProperties(const Widget& model) override;

    const Pictures _pictures;

private:
    bool _scale9Enabled = false;
    bool _ignoredSizeBefore = true;   // comes back when the nine-slices are switched off
};

}
