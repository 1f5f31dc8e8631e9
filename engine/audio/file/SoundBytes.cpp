#include "engine/audio/file/SoundBytes.h"

#include "engine/file/FileUtils.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>

namespace ccaudio {
namespace {

std::int64_t sizeOf(FILE& file)
{
    struct stat status;
    return fstat(fileno(&file), &status) == 0 ? status.st_size : 0;
}

}

std::shared_ptr<const SoundBytes> SoundBytes::open(const std::string& path)
{
    // Smaller files are loaded, which is quick, because a process can have only a limited number of open files.
    constexpr std::int64_t large = 1 << 18;
    const auto* files = cc::FileUtils::getInstance();
    auto make = [](auto... parts) { return std::shared_ptr<const SoundBytes>(new SoundBytes(std::move(parts)...)); };
    if (auto file = files->openPlainFile(path); file && sizeOf(*file) > large) {
        const std::int64_t size = sizeOf(*file);
        return make(std::move(file), cc::Data(), size);
    }
    cc::Data data = files->getDataFromFile(path);
    if (data.isNull()) return nullptr;
    const std::int64_t size = data.getSize();
    return make(File(nullptr, fclose), std::move(data), size);
}

std::size_t SoundBytes::read(std::int64_t from, std::span<std::uint8_t> out) const
{
    from = std::clamp<std::int64_t>(from, 0, _size);
    const auto count = std::size_t(std::min<std::int64_t>(std::ssize(out), _size - from));
    if (_file) return std::size_t(std::max<ssize_t>(pread(fileno(_file.get()), out.data(), count, from), 0));
    std::copy_n(_data.bytes().begin() + from, count, out.begin());
    return count;
}

std::vector<std::uint8_t> SoundBytes::table(std::int64_t from, std::int64_t size) const
{
    constexpr std::int64_t largest = 1 << 26;
    if (from < 0 || size < 0 || size > largest || from > _size - size) return {};
    std::vector<std::uint8_t> bytes(size);
    bytes.resize(read(from, bytes));
    return bytes;
}

SoundBytes::SoundBytes(File file, cc::Data data, std::int64_t size)
    : _file(std::move(file)), _data(std::move(data)), _size(size)
{}

std::span<const std::uint8_t> HeaderWindow::at(std::int64_t offset, std::size_t size)
{
    if (offset < _begin || offset + std::int64_t(size) > _begin + std::ssize(_bytes)) {
        _begin = offset;
        _bytes.resize(1 << 16);
        _bytes.resize(_file.read(offset, _bytes));
    }
    const std::span rest = std::span(_bytes).subspan(offset - _begin);
    return rest.first(rest.size() < size ? 0 : size);
}

}
