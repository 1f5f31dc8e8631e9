#include "engine/3d/device/GPUBuffer.h"

#include "engine/renderer/gl/GLState.h"

namespace H3D {

void GPUBuffer::upload(const void* bytes, std::size_t size)
{
    cc::GL::bindVAO(0);   // a bound vertex array would store the index buffer
    bind();
    glBufferData(_target, size, bytes, GL_DYNAMIC_DRAW);
    glBindBuffer(_target, 0);
    s_bytesOfAll += size - _size;
    _size = size;
}

}
