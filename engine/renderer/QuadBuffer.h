#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/Vertex.h"
#include "engine/renderer/gl/GLName.h"

#include <span>
#include <vector>

namespace cc {

/// An array of quads that is uploaded to the GPU only after a change. Copies share their quads until one of them
/// changes (copy on write). So a command can keep a copy of many quads at no cost, and later changes don't affect it.
class QuadBuffer {
public:
    using Quad = V3F_C4B_T2F_Quad;

    std::size_t size() const { return _size; }
    operator std::span<const Quad>() const { return {_content ? _content->quads.data() : nullptr, _size}; }
    Quad* edit() { return own().quads.data(); }
    void push_back(const Quad& quad)
    {
        // Copies can still share the content after this, because each one reads only its own `_size` quads.
        Content& content = _content && _content->quads.size() == _size ? *_content : own();
        content.quads.push_back(quad);
        content.isUploaded = false;
        ++_size;
    }
    void resize(std::size_t size);
    void clear();   // keeps the memory for the next quads

    // Call it inside a command, after setting program, texture and blending.
    void draw(std::ptrdiff_t first, std::ptrdiff_t count) const;

private:
    struct Content : Ref {
        std::vector<Quad> quads;
        GLBuffer buffer;
        bool isUploaded = false;   // since the last change
    };

    bool isShared() const { return _content && _content->getReferenceCount() > 1; }
    Content& own()   // the content to write to; copied first if other buffers share it
    {
        if (!_content || isShared() || _content->quads.size() != _size) makeOwn();
        _content->isUploaded = false;
        return *_content;
    }
    void makeOwn();

    RefPtr<Content> _content;   // null before the first quad
    std::size_t _size = 0;
};

}
