#include "engine/renderer/TextureAtlas.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/renderer/texture/TextureCache.h"

#include <algorithm>

namespace cc {

TextureAtlas* TextureAtlas::create(const std::string& file, std::ptrdiff_t capacity)
{
    return cc::create<TextureAtlas>([&](TextureAtlas& atlas) { return atlas.initWithFile(file, capacity); });
}

TextureAtlas* TextureAtlas::createWithTexture(Texture2D* texture, std::ptrdiff_t capacity)
{
    return cc::create<TextureAtlas>([&](TextureAtlas& atlas) { return atlas.initWithTexture(texture, capacity); });
}

bool TextureAtlas::initWithFile(const std::string& file, std::ptrdiff_t capacity)
{
    auto* texture = TextureCache::getInstance()->addImage(file);
    return texture && initWithTexture(texture, capacity);
}

bool TextureAtlas::initWithTexture(Texture2D* texture, std::ptrdiff_t capacity)
{
    _texture = texture;
    _totalQuads = 0;
    return resizeCapacity(capacity);
}

bool TextureAtlas::resizeCapacity(std::ptrdiff_t capacity)
{
    constexpr std::ptrdiff_t limit = 1 << 20;   // 100 MB of quads
    if (capacity < 0 || capacity > limit) {
        log("A texture atlas can't hold %td quads", capacity);
        return false;
    }
    _quads.resize(capacity);
    _totalQuads = std::min(_totalQuads, capacity);
    return true;
}

/// Whether the range is within `limit`. Logs a wrong range.
bool TextureAtlas::has(std::ptrdiff_t index, std::ptrdiff_t amount, std::ptrdiff_t limit) const
{
    const bool fits = index >= 0 && amount >= 0 && amount <= limit && index <= limit - amount;
    if (!fits) log("A texture atlas of %td quads has no %td quads from index %td on", limit, amount, index);
    return fits;
}

void TextureAtlas::updateQuad(const V3F_C4B_T2F_Quad& quad, std::ptrdiff_t index)
{
    if (!has(index, 1, getCapacity())) return;
    getQuads()[index] = quad;
    _totalQuads = std::max(_totalQuads, index + 1);
}

void TextureAtlas::insertQuad(const V3F_C4B_T2F_Quad& quad, std::ptrdiff_t index)
{
    if (!has(index, 0, _totalQuads)) return;
    if (_totalQuads == getCapacity() && !resizeCapacity(getCapacity() * 4 / 3 + 1)) return;
    auto *target = getQuads() + index, *end = getQuads() + _totalQuads++;
    std::copy_backward(target, end, end + 1);
    *target = quad;
}

void TextureAtlas::removeQuadsAtIndex(std::ptrdiff_t index, std::ptrdiff_t amount)
{
    if (!has(index, amount, _totalQuads)) return;
    auto* quads = getQuads();
    std::copy(quads + index + amount, quads + _totalQuads, quads + index);
    _totalQuads -= amount;
}

void TextureAtlas::increaseTotalQuadsWith(std::ptrdiff_t amount)
{
    if (!has(_totalQuads, amount, getCapacity())) return;
    _totalQuads += amount;
}

void TextureAtlas::moveQuadsFromIndex(std::ptrdiff_t oldIndex, std::ptrdiff_t amount, std::ptrdiff_t newIndex)
{
    if (!has(oldIndex, amount, _totalQuads) || !has(newIndex, amount, _totalQuads)) return;
    auto *from = getQuads() + oldIndex, *to = getQuads() + newIndex;
    if (newIndex > oldIndex) std::rotate(from, from + amount, to + amount);
    else std::rotate(to, from, from + amount);
}

void TextureAtlas::moveQuadsFromIndex(std::ptrdiff_t index, std::ptrdiff_t newIndex)
{
    const std::ptrdiff_t amount = _totalQuads - index;
    if (!has(index, amount, _totalQuads) || !has(newIndex, amount, getCapacity())) return;
    auto *from = getQuads() + index, *end = getQuads() + _totalQuads;
    if (newIndex > index) std::copy_backward(from, end, end + newIndex - index);
    else std::copy(from, end, getQuads() + newIndex);
}

void TextureAtlas::fillWithEmptyQuadsFromIndex(std::ptrdiff_t index, std::ptrdiff_t amount)
{
    if (!has(index, amount, getCapacity())) return;
    std::fill_n(getQuads() + index, amount, V3F_C4B_T2F_Quad());
}

void TextureAtlas::drawNumberOfQuads(std::ptrdiff_t numberOfQuads, std::ptrdiff_t start)
{
    if (numberOfQuads == 0 || !_texture || !has(start, numberOfQuads, getCapacity())) return;
    _texture->bind();
    _quads.draw(start, numberOfQuads);
}

std::string TextureAtlas::getDescription() const
{
    return StringUtils::format("<TextureAtlas | totalQuads = %td>", _totalQuads);
}

}
