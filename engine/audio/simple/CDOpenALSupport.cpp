#include "engine/audio/simple/CDOpenALSupport.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"

#include <filesystem>

#include <strings.h>

namespace ccaudio {
namespace {

bool isWave(const std::string& path)
{
    const std::string extension = std::filesystem::path(path).extension();
    return extension.size() <= 1 || strcasecmp(extension.c_str(), ".wav") == 0;
}

std::unique_ptr<SoundFile> openWave(const std::string& path)
{
    auto file = SoundFile::open(path);
    if (!file || file->isPlain()) return file;
    cc::log("%s: a WAV file for an effect must have uncompressed samples of 8 or 16 bits", path.c_str());
    return nullptr;
}

std::optional<Samples> decode(std::unique_ptr<SoundFile> file) { return file ? file->readAll() : std::nullopt; }

}

std::string CDUtilities::fullPathFromRelativePath(const std::string& path)
{
    const std::string found = cc::FileUtils::getInstance()->fullPathForFilenameInAsset(path.c_str());
    return found.empty() || path.empty() ? path : found;
}

std::unique_ptr<SoundFile> CDOpenAudioFile(const std::string& path)
{
    return isWave(path) ? openWave(path) : SoundFile::open(path);
}

std::optional<Samples> CDGetOpenALAudioData(const std::string& path) { return decode(CDOpenAudioFile(path)); }
std::optional<Samples> CDloadWaveAudioData(const std::string& path) { return decode(openWave(path)); }
std::optional<Samples> CDloadCafAudioData(const std::string& path) { return decode(SoundFile::open(path)); }

}
