#pragma once

#include "engine/renderer/gl/GLName.h"

#include <ranges>

namespace H3D {

/// Vertices or indices in the memory of the GPU.
class GPUBuffer {
public:
    explicit GPUBuffer(GLenum target = GL_ARRAY_BUFFER) : _target(target) {}
    GPUBuffer(const GPUBuffer&) = delete;
    ~GPUBuffer() { s_bytesOfAll -= _size; }

    /// Replaces the whole content.
    void upload(const std::ranges::contiguous_range auto& items)
    {
        upload(std::data(items), std::size(items) * sizeof items[0]);
    }
    void upload(const void* bytes, std::size_t size);
    void bind() const { glBindBuffer(_target, _name); }

    static std::size_t bytesOfAll() { return s_bytesOfAll; }

private:
    GLenum _target;
    cc::GLBuffer _name;
    std::size_t _size = 0;

    static inline std::size_t s_bytesOfAll = 0;
};

}
