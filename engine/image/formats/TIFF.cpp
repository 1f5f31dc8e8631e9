#include "engine/base/ByteReader.h"
#include "engine/image/formats/Formats.h"

#include <tiffio.h>

#include <algorithm>
#include <cstdio>
#include <memory>

namespace cc {

namespace {

struct Source {
    std::span<const std::uint8_t> file;
    std::uint64_t position = 0;
    std::uint64_t allowance = 2 * file.size() + (16 << 20);   // bytes left to read; some images are read twice
    Problem problem{};

    static Source& of(thandle_t handle) { return *static_cast<Source*>(handle); }
};

tmsize_t readBytes(thandle_t handle, void* out, tmsize_t count)
{
    Source& source = Source::of(handle);
    ByteReader reader(source.file);
    reader.skip(source.position);
    const auto bytes = reader.take(count);
    // Thousands of tiles or tags can refer to the same bytes, so the size of the file limits neither time nor memory.
    if (bytes.size() > source.allowance) return 0;
    std::ranges::copy(bytes, static_cast<std::uint8_t*>(out));
    source.position += bytes.size();
    source.allowance -= bytes.size();
    return tmsize_t(bytes.size());
}

toff_t seek(thandle_t handle, toff_t offset, int from)
{
    Source& source = Source::of(handle);
    const std::uint64_t base = from == SEEK_CUR ? source.position : from == SEEK_END ? source.file.size() : 0;
    source.position = base + offset;
    return source.position;
}

int onError(TIFF*, void* handle, const char*, const char* format, va_list values)
{
    char text[200];
    std::vsnprintf(text, sizeof text, format, values);
    Problem& problem = Source::of(handle).problem;
    if (problem.empty()) problem = text;   // later errors are only consequences of the first one
    return 1;
}

int onWarning(TIFF*, void*, const char*, const char*, va_list) { return 1; }

std::uint16_t getNumber(TIFF* tiff, std::uint32_t tag)
{
    std::uint16_t number = 0;
    TIFFGetFieldDefaulted(tiff, tag, &number);
    return number;
}

/// libtiff ignores the alpha of grey images, unless it has 8 bits and the file declares its kind.
void readAlphaOfGrey(TIFF* tiff, Picture& picture)
{
    const int bytes = getNumber(tiff, TIFFTAG_BITSPERSAMPLE) / 8;
    std::vector<std::uint8_t> row(TIFFScanlineSize(tiff));
    const bool isPlain = getNumber(tiff, TIFFTAG_PLANARCONFIG) == PLANARCONFIG_CONTIG && !TIFFIsTiled(tiff) &&
                         getNumber(tiff, TIFFTAG_ORIENTATION) == ORIENTATION_TOPLEFT;
    if (!isPlain || bytes < 1 || row.size() < std::size_t(picture.width) * 2 * bytes) return;
    TIFFSetDirectory(tiff, 0);   // or libtiff would not read the rows again
    std::uint8_t* alpha = picture.pixels.getBytes() + 3;
    // Takes the most significant byte of each alpha value.
    for (int y = 0; y < picture.height && TIFFReadScanline(tiff, row.data(), y) > 0; ++y)
        for (int x = 0; x < picture.width; ++x, alpha += 4) *alpha = row[(x * 2 + 2) * bytes - 1];
}

}

Problem readTIFF(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture)
{
    Source source{file};
    const std::unique_ptr<TIFFOpenOptions, decltype(&TIFFOpenOptionsFree)> options(
        TIFFOpenOptionsAlloc(), TIFFOpenOptionsFree);
    TIFFOpenOptionsSetErrorHandlerExtR(options.get(), onError, &source);
    TIFFOpenOptionsSetWarningHandlerExtR(options.get(), onWarning, nullptr);
    TIFFOpenOptionsSetMaxSingleMemAlloc(options.get(), Picture::maxSize);

    const auto ignoreWrite = [](thandle_t, void*, tmsize_t) -> tmsize_t { return 0; };
    const auto ignoreClose = [](thandle_t) { return 0; };
    const auto size = [](thandle_t handle) -> toff_t { return Source::of(handle).file.size(); };
    const std::unique_ptr<TIFF, decltype(&TIFFClose)> tiff(
        TIFFClientOpenExt(
            "TIFF", "rm", &source, readBytes, ignoreWrite, seek, ignoreClose, size, nullptr, nullptr, options.get()),
        TIFFClose);
    const auto problem = [&] { return source.problem.empty() ? "can't be decoded" : source.problem; };
    if (!tiff) return problem();
    // The size inside of this compressed data can differ from that of the picture, and libtiff decodes all of it.
    if (getNumber(tiff.get(), TIFFTAG_COMPRESSION) == COMPRESSION_JBIG) return "JBIG compression is not supported";

    std::uint32_t width = 0, height = 0;
    TIFFGetField(tiff.get(), TIFFTAG_IMAGEWIDTH, &width);
    TIFFGetField(tiff.get(), TIFFTAG_IMAGELENGTH, &height);
    if (!picture.allocate(width, height, PixelFormat::RGBA8888)) return badSize;
    auto* pixels = reinterpret_cast<std::uint32_t*>(picture.pixels.getBytes());
    if (!TIFFReadRGBAImageOriented(tiff.get(), width, height, pixels, ORIENTATION_TOPLEFT, true)) return problem();
    picture.premultiplied = true;   // as libtiff returns it
    if (getNumber(tiff.get(), TIFFTAG_SAMPLESPERPIXEL) == 2) {
        readAlphaOfGrey(tiff.get(), picture);
        std::uint16_t count = 0, *kinds = nullptr;
        TIFFGetFieldDefaulted(tiff.get(), TIFFTAG_EXTRASAMPLES, &count, &kinds);
        picture.premultiplied = count && kinds[0] == EXTRASAMPLE_ASSOCALPHA;
    }
    return {};
}

}
