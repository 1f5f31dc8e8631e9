#include "engine/2d/grid/WindowPicture.h"

#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"

#include <GLES2/gl2ext.h>

#include <limits>

namespace cc {

RenderTexture* createWindowPicture()
{
    const Size pixels = Director::getInstance()->getOpenGLView()->getWindowSizeInPixels();
    auto* picture = RenderTexture::createWithPixels(pixels, PixelFormat::RGBA8888, GL_DEPTH24_STENCIL8_OES);
    if (!picture) return nullptr;
    picture->setKeepMatrix(true);
    picture->setGlobalZOrder(std::numeric_limits<float>::lowest());   // drawn before the nodes that show the texture
    picture->getSprite()->getTexture()->setAntiAliasTexParameters();
    return picture;
}

}
