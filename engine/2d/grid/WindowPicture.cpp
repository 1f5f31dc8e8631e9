#include "engine/2d/grid/WindowPicture.h"

#include "engine/director/Director.h"
#include "engine/director/GLView.h"

#include <cmath>
#include <limits>

namespace cc {

RenderTexture* createWindowPicture()
{
    auto* director = Director::getInstance();
    const Size pixels = director->getOpenGLView()->getViewPortRect().size;
    const float scale = director->getContentScaleFactor();
    auto* picture = RenderTexture::create(std::ceil(pixels.width / scale), std::ceil(pixels.height / scale));
    if (!picture) return nullptr;
    picture->setKeepMatrix(true);
    picture->setGlobalZOrder(std::numeric_limits<float>::lowest());   // drawn before anything that shows it
    picture->getSprite()->getTexture()->setAntiAliasTexParameters();
    return picture;
}

}
