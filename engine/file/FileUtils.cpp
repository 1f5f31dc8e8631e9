#include "engine/file/FileUtils.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/file/PropertyList.h"
#include "engine/file/XXTEAUtil.h"
#include "engine/file/Xml.h"
#include "platform/Platform.h"

#include <fcntl.h>
#include <minizip/unzip.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <filesystem>

namespace fs = std::filesystem;

namespace cc {

namespace {

/// A folder of the platform, or the working directory if there is no platform.
std::string folder(std::string (platform::Storage::*path)() const)
{
    if (auto* platform = platform::Platform::getInstance()) return (platform->storage().*path)();
    return fs::current_path() / "";
}

bool exists(const std::string& path)
{
    std::error_code error;
    return fs::exists(path, error);
}

bool canCreate(const fs::path& file)
{
    std::error_code error;
    return !fs::is_directory(file, error) && access(file.parent_path().c_str(), W_OK) == 0;
}

/// Logs an error for a relative path. Files must not be written to the working directory, which may be any folder.
bool isFullPath(const std::string& path)
{
    if (path.starts_with('/')) return true;
    log("%s: can't write to a relative path", path.c_str());
    return false;
}

std::string withSlash(std::string folder)
{
    if (!folder.empty() && !folder.ends_with('/')) folder += '/';
    return folder;
}

/// The part that ends in the last "/", and the rest.
std::pair<std::string, std::string> splitPath(const std::string& path)
{
    const std::string folder = StringUtils::folderOf(path);
    return {folder, path.substr(folder.size())};
}

/// Returns null if this isn't a regular file.
std::unique_ptr<FILE, int (*)(FILE*)> openFile(const std::string& path)
{
    std::error_code error;
    const bool isFile = path.starts_with('/') && fs::is_regular_file(path, error);
    return {isFile ? fopen(path.c_str(), "rbe") : nullptr, fclose};
}

/// getBytes() of the result is null if the file can't be read completely.
Data readFile(const std::string& path)
{
    Data data;
    const auto allocate = [&](std::size_t size) {
        data = Data::withSize(std::ptrdiff_t(size));
        return data.getBytes();
    };
    if (!path.starts_with('/') || !platform::readFile(path, allocate)) return {};
    return data;
}

}

void FileUtils::destroyInstance()
{
    FileUtils* files = getInstance();
    files->setSearchPaths({});
    files->setSearchResolutionsOrder({});
    files->setFilenameLookupDictionary({});
}

std::string FileUtils::fullPathForFilename(const std::string& filename) const
{
    if (isAbsolutePath(filename)) return filename;
    const std::string path = find(filename);
    return path.empty() ? filename : path;
}

std::string FileUtils::fullPathFromRelativeFile(const std::string& filename, const std::string& relativeFile) const
{
    std::lock_guard lock(_mutex);
    return splitPath(relativeFile).first + getNewFilename(filename);
}

bool FileUtils::isFileExist(const std::string& filename) const
{
    return isAbsolutePath(filename) ? exists(filename) : !find(filename).empty();
}

std::string FileUtils::getWritablePath() const { return folder(&platform::Storage::documentsPath); }

std::unordered_map<std::string, std::string> FileUtils::getFullPathCache() const
{
    std::lock_guard lock(_mutex);
    return _fullPathCache;
}

void FileUtils::purgeCachedEntries()
{
    std::lock_guard lock(_mutex);
    _fullPathCache.clear();
}

void FileUtils::setSearchPaths(std::vector<std::string> searchPaths)
{
    setFolders(_searchPaths, std::move(searchPaths));
}

void FileUtils::addSearchPath(const std::string& path)
{
    std::lock_guard lock(_mutex);
    _searchPaths.push_back(withSlash(path));
}

std::vector<std::string> FileUtils::getSearchPaths() const
{
    std::lock_guard lock(_mutex);
    return _searchPaths;
}

void FileUtils::setSearchResolutionsOrder(std::vector<std::string> directories)
{
    setFolders(_resolutionDirectories, std::move(directories));
}

void FileUtils::addSearchResolutionsOrder(const std::string& directory)
{
    std::lock_guard lock(_mutex);
    _resolutionDirectories.push_back(withSlash(directory));
}

std::vector<std::string> FileUtils::getSearchResolutionsOrder() const
{
    std::lock_guard lock(_mutex);
    return _resolutionDirectories;
}

void FileUtils::setFilenameLookupDictionary(const ValueMap& dictionary)
{
    std::lock_guard lock(_mutex);
    _fullPathCache.clear();
    _filenameLookup = dictionary;
}

void FileUtils::loadFilenameLookupDictionaryFromFile(const std::string& filename)
{
    ValueMap file = getValueMapFromFile(filename);
    if (file["metadata"].asValueMap()["version"].asInt() == 1)
        setFilenameLookupDictionary(file["filenames"].asValueMap());
}

Data FileUtils::getDataFromFile(const std::string& filename) const
{
    Data file = getOriginDataFromFile(filename);
    const auto* crypt = XXTEAUtil::getInstance();
    if (!crypt->isXXTEA(file.bytes())) return file;
    Data content = crypt->decrypt(file.bytes());
    if (content.isNull()) log("%s: damaged, or encrypted with another key", filename.c_str());
    return crypt->uncompress(filename, std::move(content));
}

Data FileUtils::getOriginDataFromFile(const std::string& filename) const
{
    return readFile(fullPathForFilename(filename));
}

std::unique_ptr<FILE, int (*)(FILE*)> FileUtils::openPlainFile(const std::string& filename) const
{
    auto file = openFile(fullPathForFilename(filename));
    if (!file) return file;
    std::array<std::uint8_t, 256> start;   // enough for the signature, which is a short word
    const auto size = pread(fileno(file.get()), start.data(), start.size(), 0);
    if (size < 0 || XXTEAUtil::getInstance()->isXXTEA(std::span(start).first(size))) return {nullptr, fclose};
    // Read ahead, so that the reader doesn't wait for the next piece.
    posix_fadvise(fileno(file.get()), 0, 0, POSIX_FADV_WILLNEED);
    return file;
}

std::string FileUtils::getStringFromFile(const std::string& filename) const
{
    const Data file = getDataFromFile(filename);
    const auto text = file.text();
    return std::string(text.substr(0, text.find('\0')));
}

unsigned char* FileUtils::getFileData(const std::string& filename, const char*, std::ptrdiff_t* size) const
{
    Data file = getDataFromFile(filename);
    *size = file.getSize();
    return file.release();
}

Data FileUtils::getFileDataFromZip(const std::string& zipFilePath, const std::string& filename) const
{
    const std::unique_ptr<void, decltype(&unzClose)> zip(unzOpen64(zipFilePath.c_str()), unzClose);
    constexpr int caseSensitive = 1;
    unz_file_info64 info;
    if (!zip || unzLocateFile(zip.get(), filename.c_str(), caseSensitive) != UNZ_OK ||
        unzGetCurrentFileInfo64(zip.get(), &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK ||
        unzOpenCurrentFile(zip.get()) != UNZ_OK)
        return {};

    // Check the size first, because a damaged archive may contain any number.
    std::error_code error;
    const bool isPossible = info.uncompressed_size / maxInflation <= fs::file_size(zipFilePath, error);
    Data data = isPossible ? Data::withSize(std::ptrdiff_t(info.uncompressed_size)) : Data();
    const int size = data.getBytes() ? unzReadCurrentFile(zip.get(), data.getBytes(), unsigned(data.getSize())) : -1;
    // unzCloseCurrentFile tests the checksum.
    if (unzCloseCurrentFile(zip.get()) != UNZ_OK || size != data.getSize()) return {};
    return data;
}

ValueMap FileUtils::getValueMapFromFile(const std::string& filename) const
{
    return std::move(readList(filename).asValueMap());
}

ValueVector FileUtils::getValueVectorFromFile(const std::string& filename) const
{
    return std::move(readList(filename).asValueVector());
}

bool FileUtils::writeToFile(const ValueMap& dict, const std::string& fullPath) const
{
    return isFullPath(fullPath) && writeXml(writePropertyList(dict), fullPath);
}

std::string FileUtils::fullPathForFilenameInAsset(const char* filename) const
{
    if (!filename || isAbsolutePath(filename)) return filename ? filename : "";
    const std::string path = folder(&platform::Storage::bundlePath) + filename;
    return exists(path) ? path : "";
}

bool FileUtils::copyFileInAsset(const char* assetName, const char* targetPath) const
{
    if (!assetName || !targetPath) {
        log("copyFileInAsset: invalid parameters");
        return false;
    }
    if (!isFullPath(targetPath)) return false;
    const std::string assetPath = fullPathForFilenameInAsset(assetName);
    const Data asset = readFile(assetPath);
    if (!asset.getBytes()) {
        log("copyFileInAsset: error while opening asset file: %s", assetPath.c_str());
        return false;
    }
    if (platform::writeFile(targetPath, asset.bytes())) return true;
    log("copyFileInAsset: error while %s target file: %s", canCreate(targetPath) ? "writing" : "opening", targetPath);
    return false;
}

std::string FileUtils::find(const std::string& filename) const
{
    if (filename.empty()) return {};
    std::lock_guard lock(_mutex);
    if (const auto cached = _fullPathCache.find(filename); cached != _fullPathCache.end()) return cached->second;

    const auto [directory, name] = splitPath(getNewFilename(filename));
    const std::string game = folder(&platform::Storage::bundlePath);
    for (auto& searchPath : _searchPaths) {
        for (auto& resolutionDirectory : _resolutionDirectories) {
            std::string path = searchPath + directory + resolutionDirectory + name;
            if (!isAbsolutePath(path)) path.insert(0, game);
            if (exists(path)) return _fullPathCache[filename] = path;
        }
    }
    return {};
}

std::string FileUtils::getNewFilename(const std::string& filename) const
{
    const auto found = _filenameLookup.find(filename);
    return found == _filenameLookup.end() ? filename : found->second.asString();
}

void FileUtils::setFolders(std::vector<std::string>& folders, std::vector<std::string> newFolders)
{
    std::ranges::transform(newFolders, newFolders.begin(), withSlash);
    if (std::ranges::find(newFolders, "") == newFolders.end()) newFolders.emplace_back();
    std::lock_guard lock(_mutex);
    _fullPathCache.clear();
    folders = std::move(newFolders);
}

Value FileUtils::readList(const std::string& filename) const
{
    const Data file = getDataFromFile(filename);
    return file.isNull() ? Value() : readPropertyList(file.text(), filename);
}

}
