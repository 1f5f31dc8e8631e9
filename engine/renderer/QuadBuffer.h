#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Color.h"
#include "engine/renderer/gl/GLName.h"

#include <span>
#include <vector>

namespace cc {

/// Quads that stay in the memory of the GPU while they don't change. A copy shares them until one of the two changes: so a
/// command keeps what it shall draw, and takes no more time for many quads than for one.
class QuadBuffer {
public:
    using Quad = V3F_C4B_T2F_Quad;

    std::size_t size() const { return _size; }
    operator std::span<const Quad>() const { return {_content ? _content->quads.data() : nullptr, _size}; }
    Quad* edit() { return own().quads.data(); }
    void push_back(const Quad& quad)
    {
        // Copies don't see what is added behind their last one.
        Content& content = _content && _content->quads.size() == _size ? *_content : own();
        content.quads.push_back(quad);
        content.isUploaded = false;
        ++_size;
    }
    void resize(std::size_t size);
    void clear();   // keeps the memory for the next quads

    // For use inside a command: program, texture and blending are set.
    void draw(std::ptrdiff_t first, std::ptrdiff_t count) const;

private:
    struct Content : Ref {
        std::vector<Quad> quads;
        GLBuffer buffer;
        bool isUploaded = false;   // since the last change
    };

    bool isShared() const { return _content && _content->getReferenceCount() > 1; }
    Content& own()   // what only this one has, to be changed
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
