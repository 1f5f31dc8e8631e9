#include "engine/base/ByteReader.h"
#include "engine/image/formats/Formats.h"

#include <png.h>

#include <algorithm>

namespace cc {

namespace {

void onError(png_structp png, png_const_charp message)
{
    *static_cast<Problem*>(png_get_error_ptr(png)) = message;
    png_longjmp(png, 1);
}

void onWarning(png_structp, png_const_charp) {}

void readBytes(png_structp png, png_bytep out, std::size_t count)
{
    auto& reader = *static_cast<ByteReader*>(png_get_io_ptr(png));
    std::ranges::copy(reader.take(count), out);
    if (reader.isCut()) png_error(png, cutShort);
}

/// If there is an error, libpng leaves this function by longjmp, so nothing in it may have a destructor.
void readPixels(png_structp png, png_infop info, Picture& picture)
{
    if (setjmp(png_jmpbuf(png))) return;
    // Skip all chunks that don't change the pixels, because packed texts and colour profiles could take minutes.
    png_set_keep_unknown_chunks(png, PNG_HANDLE_CHUNK_NEVER, nullptr, -1);
    png_read_info(png, info);
    png_set_expand(png);
    png_set_strip_16(png);
    const int passes = png_set_interlace_handling(png);   // one, if it isn't interlaced
    png_read_update_info(png, info);

    constexpr PixelFormat formats[] = {PixelFormat::I8, PixelFormat::AI88, PixelFormat::RGB888, PixelFormat::RGBA8888};
    const auto width = png_get_image_width(png, info), height = png_get_image_height(png, info);
    if (!picture.allocate(width, height, formats[png_get_channels(png, info) - 1])) png_error(png, badSize);
    const std::size_t stride = png_get_rowbytes(png, info);
    for (int pass = 0; pass < passes; ++pass)
        for (std::size_t y = 0; y < height; ++y) png_read_row(png, picture.pixels.getBytes() + y * stride, nullptr);
}

}

Problem readPNG(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture)
{
    Problem problem;
    ByteReader reader(file);
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, &problem, onError, onWarning);
    png_infop info = png_create_info_struct(png);
    png_set_read_fn(png, &reader, readBytes);
    readPixels(png, info, picture);
    png_destroy_read_struct(&png, &info, nullptr);
    return problem;
}

std::vector<std::uint8_t> writePNG(std::span<const std::uint8_t> pixels, int width, int height, bool hasAlpha)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = hasAlpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    // Four times as fast, while the game is waiting. Most files become 50 % larger.
    image.flags = PNG_IMAGE_FLAG_FAST;
    std::vector<std::uint8_t> file(PNG_IMAGE_PNG_SIZE_MAX(image));
    png_alloc_size_t size = file.size();
    const bool isWritten = png_image_write_to_memory(&image, file.data(), &size, false, pixels.data(), 0, nullptr);
    file.resize(isWritten ? size : 0);
    return file;
}

}
