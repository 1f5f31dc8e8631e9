#include "engine/image/Picture.h"

#include "engine/base/Complaint.h"
#include "engine/file/FileUtils.h"
#include "engine/image/ZipUtils.h"
#include "engine/image/formats/Formats.h"
#include "engine/math/Color.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace cc {

namespace {

struct Kind {
    Picture::FileType type;
    std::size_t offset;
    std::string_view mark;   // the bytes at this offset; "?" matches any byte
    Problem (*read)(std::span<const std::uint8_t> file, const GPUFormats& gpu, Picture& picture);
};

using enum Picture::FileType;
using namespace std::string_view_literals;

// The first match is used. TGA files have no signature, so they are last.
constexpr Kind kinds[] = {
    {TEX0, 0, "tex\0"sv, readTex0},
    {PNG, 0, "\x89PNG\r\n\x1A\n", readPNG},
    {JPG, 0, "\xFF\xD8", readJPEG},
    {TIFF, 0, "II*\0"sv, readTIFF},
    {TIFF, 0, "MM\0*"sv, readTIFF},
    {WEBP, 0, "RIFF????WEBP", readWebP},
    {PVR, 44, "PVR!", readPVR2},
    {PVR, 0, "PVR\3", readTextureFile},
    {ETC, 0, "PKM 10", readPKM},
    {S3TC, 0, "DDS", readTextureFile},
    {ATITC, 0, "?KTX", readTextureFile},
    {TGA, 0, "", readTGA},
};

bool hasMark(std::span<const std::uint8_t> file, const Kind& kind)
{
    return file.size() >= kind.offset + kind.mark.size() &&
           std::ranges::equal(kind.mark, file.subspan(kind.offset, kind.mark.size()),
               [](char mark, std::uint8_t byte) { return mark == '?' || std::uint8_t(mark) == byte; });
}

}

bool GPUFormats::take(PixelFormat format) const
{
    const auto* info = getPixelFormatInfo(format);
    return info && (!info->neededOfGPU || this->*info->neededOfGPU);
}

bool Picture::allocate(std::int64_t newWidth, std::int64_t newHeight, PixelFormat newFormat, std::int64_t newMipmaps)
{
    const std::int64_t longer = std::max(newWidth, newHeight);
    if (std::min(newWidth, newHeight) < 1 || longer > maxSide) return false;

    const int levels = int(std::min<std::int64_t>(newMipmaps, std::bit_width(std::uint64_t(longer))));
    std::uint64_t size = 0;
    for (int i = 0; i < std::max(levels, 1); ++i)
        size += getPixelDataSize(newFormat, getMipmapSide(newWidth, i), getMipmapSide(newHeight, i));
    if (size > maxSize) return false;

    pixels = Data::withSize(std::ptrdiff_t(size));
    width = int(newWidth), height = int(newHeight), format = newFormat, mipmaps = levels;
    return !pixels.isNull();
}

std::vector<std::span<const std::uint8_t>> Picture::getMipmaps() const
{
    std::vector<std::span<const std::uint8_t>> levels;
    std::span<const std::uint8_t> rest = pixels.bytes();
    for (int i = 0; i < mipmaps; ++i) {
        const auto size = getPixelDataSize(format, getMipmapSide(width, i), getMipmapSide(height, i));
        levels.push_back(rest.first(size));
        rest = rest.subspan(size);
    }
    return levels;
}

void Picture::flipRows()
{
    const std::ptrdiff_t stride = pixels.getSize() / height;
    std::uint8_t *upper = pixels.getBytes(), *lower = upper + pixels.getSize() - stride;
    for (; upper < lower; upper += stride, lower -= stride) std::swap_ranges(upper, upper + stride, lower);
}

void Picture::convertTo(PixelFormat newFormat)
{
    std::vector<std::uint8_t> converted;
    format = convertPixels(pixels.bytes(), format, newFormat, converted);
    if (!converted.empty()) pixels = Data(converted);
}

static const Kind& kindOf(std::span<const std::uint8_t> file)
{
    return *std::ranges::find_if(kinds, [&](const Kind& kind) { return hasMark(file, kind); });
}

/// Gives clear black pixels beside visible ones the colour of their most opaque neighbour. Otherwise, smoothing mixes
/// black into the edge of a light figure.
static void spreadColors(Picture& picture)
{
    const int width = picture.width, height = picture.height;
    const std::span pixels(reinterpret_cast<Color4B*>(picture.pixels.getBytes()), std::size_t(width) * height);
    // If no colour is larger than its alpha, the colours may be premultiplied, and the figure would get a bright rim.
    if (std::ranges::none_of(pixels, [](const Color4B& c) { return std::max({c.r, c.g, c.b}) > c.a; })) return;

    Color4B* pixel = pixels.data();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x, ++pixel) {
            if (*pixel != Color4B(0, 0, 0, 0)) continue;
            Color4B nearest = *pixel;
            for (int down = -(y > 0); down <= (y < height - 1); ++down)
                for (int right = -(x > 0); right <= (x < width - 1); ++right)
                    if (const Color4B& other = pixel[down * width + right]; other.a > nearest.a) nearest = other;
            *pixel = {nearest.r, nearest.g, nearest.b, 0};
        }
}

static std::optional<Picture> read(
    const Kind& kind, std::span<const std::uint8_t> file, const std::string& name, const GPUFormats& gpu, Alpha alpha)
{
    Picture picture;
    picture.fileType = kind.type;
    const Problem problem = kind.read(file, gpu, picture);
    if (!problem.empty()) {
        log("%s: %s", name.c_str(), problem.c_str());
        return {};
    }
    if (picture.format != PixelFormat::RGBA8888) return picture;
    const std::span pixels(picture.pixels.getBytes(), picture.pixels.getSize());
    if (alpha == Alpha::straight && picture.premultiplied) {
        unpremultiply(pixels);
        picture.premultiplied = false;
    } else if (alpha == Alpha::forSprites && kind.type == PNG) {
        premultiply(pixels);
        picture.premultiplied = true;
    } else if (alpha == Alpha::forSprites && (kind.type == WEBP || kind.type == TGA)) {
        spreadColors(picture);
    }
    return picture;
}

std::optional<Picture> decodePicture(
    std::span<const std::uint8_t> file, const std::string& name, const GPUFormats& gpu, Alpha alpha)
{
    Data unpacked;
    const bool isCCZ = ZipUtils::isCCZBuffer(file), isEncrypted = isCCZ && ZipUtils::isEncrypted(file);
    if (isCCZ || ZipUtils::isGZipBuffer(file)) {
        unpacked = isCCZ ? ZipUtils::inflateCCZBuffer(file) : ZipUtils::inflateMemory(file);
        if (unpacked.isNull()) {
            log("%s: %s", name.c_str(), isEncrypted ? "damaged, or encrypted with another key" : "damaged wrapper");
            return {};
        }
        file = unpacked.bytes();
    }
    return read(kindOf(file), file, name, gpu, alpha);
}

bool hasPictureMark(std::span<const std::uint8_t> file) { return kindOf(file).type != TGA; }

/// Returns nothing, with a log line, if the file can't be read. A caller that only tries whether a name exists turns
/// this log line off with FileUtils::setPopupNotify.
static Data readFile(const std::string& path)
{
    const auto* files = FileUtils::getInstance();
    errno = 0;
    Data file = files->getDataFromFile(path);
    if (!file.isNull() || !files->isPopupNotify()) return file;
    const bool isMissing = errno == 0 || errno == ENOENT;
    if (files->getOriginDataFromFile(path).isNull())   // otherwise its key is wrong, which is in the log already
        complain(path + ": " + (isMissing ? "no such picture" : std::strerror(errno)));
    return file;
}

std::optional<Picture> loadPicture(const std::string& path)
{
    const Data file = readFile(path);
    if (file.isNull()) return {};
    return decodePicture(file.bytes(), path);
}

std::optional<Picture> tgaLoad(const std::string& path)
{
    const Data file = readFile(path);
    if (file.isNull()) return {};
    auto picture = read(*std::ranges::find(kinds, TGA, &Kind::type), file.bytes(), path, {}, Alpha::straight);
    if (picture) picture->flipRows();
    return picture;
}

}
