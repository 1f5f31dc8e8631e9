// Reads MP4 files. They keep the packets of all tracks in one block. Nested boxes describe the tracks and say where
// their packets are.
#include "engine/audio/file/AacDecoder.h"
#include "engine/base/ByteReader.h"

#include <array>
#include <charconv>

namespace ccaudio {
namespace {

using std::int64_t, std::uint8_t, std::uint32_t, std::uint64_t;
using Part = std::span<const uint8_t>;

struct Box {
    std::string_view name;
    Part content;
};

/// Reads the next box of a list. After the last one, the result has no name.
Box nextBox(cc::ByteReader& reader)
{
    const auto size = reader.big<uint32_t>();
    const Part name = reader.take(4);
    const Part content = reader.take(size < 8 ? ~0ull : size - 8);
    return {{reinterpret_cast<const char*>(name.data()), reader.isCut() ? 0 : name.size()}, content};
}

/// The content of the first box with this path, such as "mdia minf". Empty if there is none.
Part find(Part boxes, std::string_view path)
{
    cc::ByteReader reader(boxes);
    while (!path.empty()) {
        const Box box = nextBox(reader);
        if (box.name.empty()) return {};
        if (box.name != path.substr(0, 4)) continue;
        reader = cc::ByteReader(box.content);
        path.remove_prefix(std::min<std::size_t>(path.size(), 5));
    }
    return reader.rest();
}

/// Reads the box that describes the tracks. It may be before or after the block of packets.
std::vector<uint8_t> readMovie(const SoundBytes& file)
{
    for (int64_t offset = 0; offset < file.size();) {
        const auto header = file.table(offset, std::min<int64_t>(16, file.size() - offset));
        cc::ByteReader reader(header);
        uint64_t size = reader.big<uint32_t>();
        const Part name = reader.take(4);
        const bool isLong = size == 1;
        if (isLong) size = reader.big<uint64_t>();
        const int64_t headerSize = isLong ? 16 : 8;
        if (reader.isCut() || size < uint64_t(headerSize) || size > uint64_t(file.size() - offset)) return {};
        if (std::string_view(reinterpret_cast<const char*>(name.data()), 4) == "moov")
            return file.table(offset + headerSize, int64_t(size) - headerSize);
        offset += int64_t(size);
    }
    return {};
}

void readPackets(Part samples, const SoundBytes& file, AacTrack& track)
{
    cc::ByteReader sizes(find(samples, "stsz")), runs(find(samples, "stsc"));
    const Part longOffsets = find(samples, "co64");
    cc::ByteReader offsets(longOffsets.empty() ? find(samples, "stco") : longOffsets);
    sizes.skip(4);
    const auto sizeOfAll = sizes.big<uint32_t>();   // the size of each packet; 0 if they differ
    auto packetsLeft = sizes.big<uint32_t>();
    runs.skip(8), offsets.skip(8);

    // Packets are stored in chunks. A run is a row of chunks with the same number of packets. It ends where the next
    // begins.
    auto nextRun = runs.big<uint32_t>();
    uint32_t packetsPerChunk = 0;
    for (uint32_t chunk = 1; packetsLeft > 0; ++chunk) {
        if (chunk == nextRun) {
            packetsPerChunk = runs.big<uint32_t>();
            runs.skip(4);
            nextRun = runs.big<uint32_t>();
        }
        auto offset = int64_t(longOffsets.empty() ? offsets.big<uint32_t>() : offsets.big<uint64_t>());
        if (offsets.isCut()) return;
        for (uint32_t i = 0; i < packetsPerChunk && packetsLeft > 0; ++i, --packetsLeft) {
            const uint32_t size = sizeOfAll ? sizeOfAll : sizes.big<uint32_t>();
            if (sizes.isCut() || !track.add(file, offset, size)) return;
            offset += size;
        }
    }
}

/// One encoder writes a comment with four hexadecimal numbers: 0, the number of frames that it has added before the
/// sound and after it, and the length of the sound.
void readComment(Part movie, AacTrack& track)
{
    const Part boxes = find(movie, "udta meta");
    cc::ByteReader tags(find(boxes.subspan(std::min<std::size_t>(boxes.size(), 4)), "ilst"));
    for (Box tag = nextBox(tags); !tag.name.empty(); tag = nextBox(tags)) {
        const Part name = find(tag.content, "name"), data = find(tag.content, "data");
        const std::string_view text(reinterpret_cast<const char*>(data.data()), data.size());
        if (!std::string_view(reinterpret_cast<const char*>(name.data()), name.size()).ends_with("iTunSMPB")) continue;
        std::array<uint64_t, 4> numbers{};
        std::size_t offset = 8;
        for (auto& number : numbers) {
            offset = std::min(text.find_first_not_of(' ', offset), text.size());
            const auto [end, error] = std::from_chars(text.data() + offset, text.data() + text.size(), number, 16);
            if (error != std::errc()) return;
            offset = end - text.data();
        }
        constexpr uint64_t longest = 1ull << 40;
        track.begin = int64_t(std::min(numbers[1], longest));
        track.end = *track.begin + int64_t(std::min(numbers[3], longest));
        return;
    }
}

/// The time unit and the duration from the header of a movie or a track. In its second version, the fields are longer.
struct Times {
    explicit Times(Part box)
    {
        cc::ByteReader reader(box);
        const bool isLong = reader.big<uint32_t>() >> 24;
        reader.skip(isLong ? 16 : 8);
        ticksPerSecond = reader.big<uint32_t>();
        duration = isLong ? reader.big<uint64_t>() : reader.big<uint32_t>();
    }

    uint32_t ticksPerSecond;
    uint64_t duration;
};

/// Reads which part of the track is to be played.
void readEdit(Part list, const Times& movie, const Times& media, AacTrack& track)
{
    cc::ByteReader reader(list);
    const bool isLong = reader.big<uint32_t>() >> 24;
    for (auto count = reader.big<uint32_t>(); count > 0 && !reader.isCut(); --count) {
        const double length = double(isLong ? reader.big<uint64_t>() : reader.big<uint32_t>());
        const int64_t begin = isLong ? int64_t(reader.big<uint64_t>()) : std::int32_t(reader.big<uint32_t>());
        reader.skip(4);
        if (begin < 0 || reader.isCut() || movie.ticksPerSecond == 0) continue;   // < 0: a pause before the track
        const double tick = double(media.ticksPerSecond) / movie.ticksPerSecond;
        const double end = double(begin) + length * tick;
        track.begin = begin;
        if (end < double(media.duration) - tick) track.end = int64_t(end);   // a smaller difference comes from rounding
        return;
    }
}

/// The first AAC track. If there is none, the result has no packets.
AacTrack readTrack(Part movie, const SoundBytes& file)
{
    cc::ByteReader boxes(movie);
    for (Box box = nextBox(boxes); !box.name.empty(); box = nextBox(boxes)) {
        if (box.name != "trak") continue;
        const Part samples = find(box.content, "mdia minf stbl"), coders = find(samples, "stsd");
        constexpr std::size_t listHeader = 8, coderHeader = 28, boxHeader = 4;
        const Part coder = find(coders.subspan(std::min(listHeader, coders.size())), "mp4a");
        const Part config = find(coder.subspan(std::min(coderHeader, coder.size())), "esds");
        if (config.size() < boxHeader) continue;

        const Times media(find(box.content, "mdia mdhd"));
        AacTrack track{
            .config = aacConfigIn(config.subspan(boxHeader)), .ticksPerSecond = double(media.ticksPerSecond)};
        if (media.duration > 0) track.end = int64_t(std::min<uint64_t>(media.duration, 1ull << 40));
        readEdit(find(box.content, "edts elst"), Times(find(movie, "mvhd")), media, track);
        readComment(movie, track);
        readPackets(samples, file, track);
        return track;
    }
    return {};
}

}

std::unique_ptr<SoundDecoder> openMp4(Bytes bytes, const char*& fault)
{
    AacTrack track = readTrack(readMovie(*bytes), *bytes);
    return AacDecoder::open(std::move(bytes), std::move(track), fault);
}

}
