#pragma once

#include "engine/ui/WidgetPicture.h"

#include <vector>

namespace cc::ui {

/// Base of widgets that show images. With nine-slices, the widget has a size of its own, and the images are stretched
/// to it.
class PictureWidget : public Widget {
public:
    /// Until a size is set, a nine-slice has the size of its image.
    virtual void setScale9Enabled(bool enabled);
    bool isScale9Enabled() const { return _settings.scale9Enabled; }
    void ignoreContentAdaptWithSize(bool ignore) override;

protected:
    using Pictures = std::vector<WidgetPicture*>;
    explicit PictureWidget(const Pictures& pictures) : PictureWidget(pictures, pictures.size()) {}
    /// Only the first `stretchable` images can become nine-slices.
    PictureWidget(const Pictures& pictures, std::size_t stretchable) : _pictures(pictures), _stretchable(stretchable) {}

    void load(WidgetPicture& picture, const std::string& name, TextureResType type);
    /// Chooses the image for the widget's state. A missing one is replaced by the normal image.
    WidgetPicture& pictureForState(WidgetPicture& normal, WidgetPicture& pressed, WidgetPicture& disabled) const;
    bool isSizedByRenderer() const override
    {
        return Widget::isSizedByRenderer() || (_settings.scale9Enabled && !hasCustomSize());
    }
    void copySpecialProperties(const Widget& model) override;

    const Pictures _pictures;

private:
    /// Copied by clone().
    struct Settings {
        bool scale9Enabled = false;
        bool ignoredSizeBefore = true;   // restored when nine-slices are switched off
    };

    const std::size_t _stretchable;
    Settings _settings;
};

}
