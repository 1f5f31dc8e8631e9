#include "engine/renderer/TextureAtlas.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/renderer/Renderer.h"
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
        log("A texture atlas can't have room for %td quads", capacity);
        return false;
    }
    _quads.resize(capacity);
    _totalQuads = std::min(_totalQuads, capacity);
    _dirty = true;
    return true;
}

/// Logs what a caller gets wrong.
bool TextureAtlas::has(std::ptrdiff_t index, std::ptrdiff_t amount, std::ptrdiff_t limit) const
{
    const bool fits = index >= 0 && amount >= 0 && amount <= limit && index <= limit - amount;
    if (!fits) log("A texture atlas of %td quads doesn't have %td from number %td on", limit, amount, index);
    return fits;
}

void TextureAtlas::updateQuad(const V3F_C4B_T2F_Quad& quad, std::ptrdiff_t index)
{
    if (!has(index, 1, getCapacity())) return;
    _quads[index] = quad;
    _totalQuads = std::max(_totalQuads, index + 1);
    _dirty = true;
}

void TextureAtlas::insertQuad(const V3F_C4B_T2F_Quad& quad, std::ptrdiff_t index)
{
    if (!has(index, 0, _totalQuads)) return;
    if (_totalQuads == getCapacity() && !resizeCapacity(getCapacity() * 4 / 3 + 1)) return;
    ++_totalQuads;
    std::copy_backward(_quads.begin() + index, _quads.begin() + _totalQuads - 1, _quads.begin() + _totalQuads);
    _quads[index] = quad;
    _dirty = true;
}

void TextureAtlas::removeQuadsAtIndex(std::ptrdiff_t index, std::ptrdiff_t amount)
{
    if (!has(index, amount, _totalQuads)) return;
    std::copy(_quads.begin() + index + amount, _quads.begin() + _totalQuads, _quads.begin() + index);
    _totalQuads -= amount;
    _dirty = true;
}

void TextureAtlas::increaseTotalQuadsWith(std::ptrdiff_t amount)
{
    if (!has(_totalQuads, amount, getCapacity())) return;
    _totalQuads += amount;
    _dirty = true;
}

void TextureAtlas::moveQuadsFromIndex(std::ptrdiff_t oldIndex, std::ptrdiff_t amount, std::ptrdiff_t newIndex)
{
    if (!has(oldIndex, amount, _totalQuads) || !has(newIndex, amount, _totalQuads)) return;
    const auto from = _quads.begin() + oldIndex, to = _quads.begin() + newIndex;
    if (newIndex > oldIndex) std::rotate(from, from + amount, to + amount);
    else std::rotate(to, from, from + amount);
    _dirty = true;
}

void TextureAtlas::moveQuadsFromIndex(std::ptrdiff_t index, std::ptrdiff_t newIndex)
{
    const std::ptrdiff_t amount = _totalQuads - index;
    if (!has(index, amount, _totalQuads) || !has(newIndex, amount, getCapacity())) return;
    const auto from = _quads.begin() + index, end = _quads.begin() + _totalQuads;
    if (newIndex > index) std::copy_backward(from, end, end + newIndex - index);
    else std::copy(from, end, _quads.begin() + newIndex);
    _dirty = true;
}

void TextureAtlas::fillWithEmptyQuadsFromIndex(std::ptrdiff_t index, std::ptrdiff_t amount)
{
    if (!has(index, amount, getCapacity())) return;
    std::fill_n(_quads.begin() + index, amount, V3F_C4B_T2F_Quad());
    _dirty = true;
}

void TextureAtlas::drawNumberOfQuads(std::ptrdiff_t numberOfQuads, std::ptrdiff_t start)
{
    if (numberOfQuads == 0 || !_texture || !has(start, numberOfQuads, getCapacity())) return;
    _texture->bind();
    if (std::exchange(_dirty, false)) {
        glBindBuffer(GL_ARRAY_BUFFER, _buffer);
        glBufferData(GL_ARRAY_BUFFER, getCapacity() * sizeof _quads[0], _quads.data(), GL_DYNAMIC_DRAW);
    }
    Renderer::getInstance()->drawQuads(_buffer, start, numberOfQuads);
}

std::string TextureAtlas::getDescription() const
{
    return StringUtils::format("<TextureAtlas | totalQuads = %td>", _totalQuads);
}

}
