#include "engine/audio/simple/CDOpenALSupport.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"

#include <filesystem>

#include <strings.h>

namespace ccaudio {
namespace {

void narrowTo8Bits(Samples& samples)
{
    auto& bytes = samples.bytes;
    for (std::size_t i = 0; i < bytes.size() / 2; ++i) bytes[i] = bytes[2 * i + 1] ^ 0x80;   // silence is 128
    bytes.resize(bytes.size() / 2);
    samples.format = samples.format == AL_FORMAT_MONO16 ? AL_FORMAT_MONO8 : AL_FORMAT_STEREO8;
}

}

std::string CDUtilities::fullPathFromRelativePath(const std::string& path)
{
    const std::string found = cc::FileUtils::getInstance()->fullPathForFilenameInAsset(path.c_str());
    return found.empty() || path.empty() ? path : found;
}

std::optional<Samples> CDGetOpenALAudioData(const std::string& path)
{
    const std::string extension = std::filesystem::path(path).extension();
    const bool isWave = extension.size() <= 1 || strcasecmp(extension.c_str(), ".wav") == 0;
    return isWave ? CDloadWaveAudioData(path) : CDloadCafAudioData(path);
}

std::optional<Samples> CDloadWaveAudioData(const std::string& path)
{
    const cc::Data data = cc::FileUtils::getInstance()->getDataFromFile(path);
    const auto file = SoundFile::open(data.bytes(), path);
    if (!file) return std::nullopt;
    if (file->plainBits() == 0) {
        cc::log("%s: an effect in a WAV file has plain samples of 8 or 16 bits", path.c_str());
        return std::nullopt;
    }
    auto samples = file->readAll();
    if (samples && file->plainBits() == 8) narrowTo8Bits(*samples);
    return samples;
}

std::optional<Samples> CDloadCafAudioData(const std::string& path)
{
    const cc::Data data = cc::FileUtils::getInstance()->getDataFromFile(path);
    const auto file = SoundFile::open(data.bytes(), path);
    return file ? file->readAll() : std::nullopt;
}

}
