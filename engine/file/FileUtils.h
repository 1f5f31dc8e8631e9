#pragma once

#include "engine/base/Data.h"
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

/// The one door to files: finds them by relative names in a list of folders and reads them, decrypted and unpacked.
class FileUtils : public ScriptObject {
public:
    static FileUtils* getInstance();
    static void destroyInstance();   // forgets all that it was told; the object itself stays

    // ---- finding
    std::string fullPathForFilename(const std::string& filename) const;   // the name itself when there is no such file
    std::string fullPathFromRelativeFile(const std::string& filename, const std::string& relativeFile) const;
    bool isFileExist(const std::string& filename) const;
    bool isAbsolutePath(const std::string& path) const { return path.starts_with('/'); }
    std::string getWritablePath() const;
    std::unordered_map<std::string, std::string> getFullPathCache() const;
    void purgeCachedEntries();   // after files came or went

    void setSearchPaths(std::vector<std::string> searchPaths);
    void addSearchPath(const std::string& path);
    std::vector<std::string> getSearchPaths() const;
    std::string getDefaultResRootPath() const { return {}; }   // the folder of the game itself
    void setSearchResolutionsOrder(std::vector<std::string> directories);
    void addSearchResolutionsOrder(const std::string& directory);
    std::vector<std::string> getSearchResolutionsOrder() const;
    void setFilenameLookupDictionary(const ValueMap& dictionary);
    void loadFilenameLookupDictionaryFromFile(const std::string& filename);
    void setPopupNotify(bool notify) { _popupNotify = notify; }
    bool isPopupNotify() const { return _popupNotify; }

    // ---- reading: empty when it fails
    Data getDataFromFile(const std::string& filename) const;
    Data getOriginDataFromFile(const std::string& filename) const;   // as it is stored
    std::string getStringFromFile(const std::string& filename) const;
    /// For large files that are needed piece by piece. Null for what is signed, too: that can only be read as a whole.
    std::unique_ptr<FILE, int (*)(FILE*)> openPlainFile(const std::string& filename) const;
    /// For code that frees the buffer itself. The mode is one of fopen, and makes no difference here.
    unsigned char* getFileData(const std::string& filename, const char* mode, std::ptrdiff_t* size) const;
    Data getFileDataFromZip(const std::string& zipFilePath, const std::string& filename) const;
    ValueMap getValueMapFromFile(const std::string& filename) const;
    ValueVector getValueVectorFromFile(const std::string& filename) const;

    // ---- writing
    bool writeToFile(const ValueMap& dict, const std::string& fullPath) const;   // a property list, not a text
    std::string fullPathForFilenameInAsset(const char* filename) const;
    bool copyFileInAsset(const char* assetName, const char* targetPath) const;

private:
    FileUtils() = default;
    std::string find(const std::string& filename) const;   // empty when there is no such file
    std::string getNewFilename(const std::string& filename) const;
    void setFolders(std::vector<std::string>& folders, std::vector<std::string> newFolders);
    Value readList(const std::string& filename) const;

    std::atomic<bool> _popupNotify = true;   // loader threads read it
    mutable std::mutex _mutex;               // for what is below: sounds are found by threads of their own
    std::vector<std::string> _searchPaths{""}, _resolutionDirectories{""};   // end in "/"; "" is the game itself
    ValueMap _filenameLookup;                                                // names that stand for others
    mutable std::unordered_map<std::string, std::string> _fullPathCache;
};

}
