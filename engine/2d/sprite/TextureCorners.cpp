#include "engine/2d/sprite/TextureCorners.h"

#include "engine/math/View.h"
#include "engine/renderer/texture/Texture2D.h"

namespace cc {

TextureCorners::TextureCorners(const Texture2D& texture, const Rect& rect, bool rotated)
{
    const float scale = View::scale;
    const float pixelWidth = 1.0f / texture.getPixelsWide(), pixelHeight = 1.0f / texture.getPixelsHigh();
    const Size size = rotated ? Size(rect.size.height, rect.size.width) : rect.size;

    // Half a pixel inwards: what lies beside it in the texture must not shine through.
    const float left = (rect.origin.x * scale + 0.5f) * pixelWidth;
    const float right = left + (size.width * scale - 1) * pixelWidth;
    const float top = (rect.origin.y * scale + 0.5f) * pixelHeight;
    const float bottom = top + (size.height * scale - 1) * pixelHeight;
    if (rotated) tl = {right, top}, bl = {left, top}, tr = {right, bottom}, br = {left, bottom};
    else tl = {left, top}, bl = {left, bottom}, tr = {right, top}, br = {right, bottom};
}

}
