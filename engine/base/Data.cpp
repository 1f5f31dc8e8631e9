#include "engine/base/Data.h"

#include <cstdlib>
#include <cstring>

namespace cc {

constinit const Data Data::Null;

void Data::Free::operator()(unsigned char* bytes) const { std::free(bytes); }

Data Data::withSize(std::ptrdiff_t size)
{
    Data data;
    data.fastSet(static_cast<unsigned char*>(std::calloc(size + 1, 1)), size);
    if (!data._bytes) return {};
    return data;
}

void Data::copy(const unsigned char* bytes, std::ptrdiff_t size)
{
    Data data;
    if (size > 0) data = withSize(size);
    if (!data.isNull()) std::memcpy(data._bytes.get(), bytes, size);
    swap(data);
}

void Data::fastSet(unsigned char* bytes, std::ptrdiff_t size)
{
    if (bytes != _bytes.get()) _bytes.reset(bytes);
    _size = size;
}

unsigned char* Data::release()
{
    _size = 0;
    return _bytes.release();
}

void Data::shrink(std::ptrdiff_t size)
{
    if (size >= _size) return;
    if (void* smaller = std::realloc(_bytes.get(), size + 1)) {
        (void)_bytes.release();
        _bytes.reset(static_cast<unsigned char*>(smaller));
    }
    _bytes[size] = 0;
    _size = size;
}

}
