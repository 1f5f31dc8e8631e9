#include "engine/2d/grid/WindowPicture.h"

#include "engine/director/Director.h"
#include "engine/director/GLView.h"

#include <GLES2/gl2ext.h>

#include <cmath>
#include <limits>

namespace cc {

RenderTexture* createWindowPicture()
{
    auto* director = Director::getInstance();
    const auto* view = director->getOpenGLView();
    const Size& window = view->getDesignResolutionSize();
    const float scale = director->getContentScaleFactor();
    auto* picture = RenderTexture::create(std::ceil(window.width * view->getScaleX() / scale),
        std::ceil(window.height * view->getScaleY() / scale), PixelFormat::RGBA8888, GL_DEPTH24_STENCIL8_OES);
    if (!picture) return nullptr;
    picture->setKeepMatrix(true);
    picture->setGlobalZOrder(std::numeric_limits<float>::lowest());   // drawn before anything that shows it
    picture->getSprite()->getTexture()->setAntiAliasTexParameters();
    return picture;
}

}
