#pragma once

#include "engine/base/Data.h"
#include "engine/base/Permanent.h"
#include "engine/base/Ref.h"
#include "engine/base/Value.h"

#include <atomic>
#include <cstdio>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

namespace cc {

/// Finds files by relative names in a list of search paths, and reads them. Signed files are decrypted and
/// decompressed.
class FileUtils : public ScriptObject, public Permanent<FileUtils> {
public:
    static void destroyInstance();   // resets the search paths and file names; the object still exists

    // ---- finding
    /// Returns `filename` itself when there is no such file.
    std::string fullPathForFilename(const std::string& filename) const;
    std::string fullPathFromRelativeFile(const std::string& filename, const std::string& relativeFile) const;
    bool isFileExist(const std::string& filename) const;
    bool isAbsolutePath(const std::string& path) const { return path.starts_with('/'); }
    std::string getWritablePath() const;
    std::unordered_map<std::string, std::string> getFullPathCache() const;
    void purgeCachedEntries();   // needed after files were added or removed

    void setSearchPaths(std::vector<std::string> searchPaths);
    void addSearchPath(const std::string& path);
    std::vector<std::string> getSearchPaths() const;
    std::string getDefaultResRootPath() const { return {}; }   // "" is the game's folder
    void setSearchResolutionsOrder(std::vector<std::string> directories);
    void addSearchResolutionsOrder(const std::string& directory);
    std::vector<std::string> getSearchResolutionsOrder() const;
    void setFilenameLookupDictionary(const ValueMap& dictionary);
    void loadFilenameLookupDictionaryFromFile(const std::string& filename);
    void setPopupNotify(bool notify) { _popupNotify = notify; }
    bool isPopupNotify() const { return _popupNotify; }

    // ---- reading: empty when it fails
    Data getDataFromFile(const std::string& filename) const;
    Data getOriginDataFromFile(const std::string& filename) const;   // as stored, without decryption
    std::string getStringFromFile(const std::string& filename) const;
    /// Opens a large file that is read in pieces. Returns null for a missing file, and also for a signed one, because
    /// that must be decrypted as a whole.
    std::unique_ptr<FILE, int (*)(FILE*)> openPlainFile(const std::string& filename) const;
    /// Returns a buffer that the caller must free with free(). `mode` has no effect.
    unsigned char* getFileData(const std::string& filename, const char* mode, std::ptrdiff_t* size) const;
    Data getFileDataFromZip(const std::string& zipFilePath, const std::string& filename) const;
    ValueMap getValueMapFromFile(const std::string& filename) const;
    ValueVector getValueVectorFromFile(const std::string& filename) const;

    // ---- writing
    bool writeToFile(const ValueMap& dict, const std::string& fullPath) const;   // writes a property list in XML
    std::string fullPathForFilenameInAsset(const char* filename) const;
    bool copyFileInAsset(const char* assetName, const char* targetPath) const;

private:
    friend Permanent;
    FileUtils() = default;
    std::string find(const std::string& filename) const;   // empty when there is no such file
    std::string getNewFilename(const std::string& filename) const;
    void setFolders(std::vector<std::string>& folders, std::vector<std::string> newFolders);
    Value readList(const std::string& filename) const;

    std::atomic<bool> _popupNotify = true;   // loader threads read it
    // Guards the members below, because sounds are found by other threads.
    mutable std::mutex _mutex;
    std::vector<std::string> _searchPaths{""}, _resolutionDirectories{""};   // end in "/"; "" is the game's folder
    ValueMap _filenameLookup;                                                // replaces file names by others
    mutable std::unordered_map<std::string, std::string> _fullPathCache;
};

}
