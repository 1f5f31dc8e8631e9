#include "engine/ui/ImageView.h"

namespace cc::ui {

ImageView* ImageView::create(const std::string& name, TextureResType type)
{
    ImageView* view = create();
    view->loadTexture(name, type);
    return view;
}

void ImageView::setTextureRect(const Rect& rect)
{
    _image.setTextureRect(rect);
    markForFit();
}

}
