#pragma once

#include "engine/ui/PictureWidget.h"

namespace cc::ui {

/// Shows an image.
class ImageView : public PictureWidget {
public:
    static ImageView* create() { return createWithInit<ImageView>(); }
    static ImageView* create(const std::string& name, TextureResType type = TextureResType::LOCAL);
    ImageView() : PictureWidget({&_image}), _image(*this, -1) {}
    std::string getDescription() const override { return "ImageView"; }

    void loadTexture(const std::string& name, TextureResType type = TextureResType::LOCAL) { load(_image, name, type); }
    /// Shows only this part of the texture, in points. Has no effect on a nine-slice.
    void setTextureRect(const Rect& rect);
    void setCapInsets(const Rect& capInsets) { _image.setCapInsets(capInsets); }
    const Rect& getCapInsets() const { return _image.getCapInsets(); }

    Node* getVirtualRenderer() override { return _image.getNode(); }
    Size getVirtualRendererSize() const override { return _image.getSize(); }

protected:
    void fitRenderers() override { _image.fit(); }
    Widget* createCloneInstance() const override { return create(); }

private:
    WidgetPicture _image;
};

}
