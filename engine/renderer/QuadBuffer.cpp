#include "engine/renderer/QuadBuffer.h"

#include "engine/renderer/Renderer.h"

namespace cc {

void QuadBuffer::resize(std::size_t size)
{
    own().quads.resize(size);
    _size = size;
}

void QuadBuffer::clear()
{
    if (isShared()) _content = nullptr;
    else if (_content) _content->quads.clear();
    _size = 0;
}

void QuadBuffer::draw(std::ptrdiff_t first, std::ptrdiff_t count) const
{
    if (!_content) return;
    if (!_content->isUploaded) {
        glBindBuffer(GL_ARRAY_BUFFER, _content->buffer);
        glBufferData(GL_ARRAY_BUFFER, std::span(_content->quads).size_bytes(), _content->quads.data(), GL_DYNAMIC_DRAW);
        _content->isUploaded = true;
    }
    Renderer::getInstance()->drawQuads(_content->buffer, first, count);
}

void QuadBuffer::makeOwn()
{
    const std::span<const Quad> quads = *this;
    auto content = makeRef<Content>();
    content->quads.assign(quads.begin(), quads.end());
    _content = content;
}

}
