#pragma once

#include "app/crash/MyPostEntity.h"

#include <optional>
#include <vector>

namespace app {

/// The reports that wait in the documents folder: each a configuration "NAME.cfg", and beside it the files that this
/// lists. The game keeps its own files there too, so nothing is touched that isn't a report's. Any thread may use it.
class MyFileUtils {
public:
    explicit MyFileUtils(std::string docPath) : _docPath(std::move(docPath)) {}   // ends in "/"

    std::string getDocPath(const std::string& name) const { return _docPath + name; }
    bool isFileExistAtDoc(const std::string& name) const;
    std::optional<std::string> readFileAtDoc(const std::string& name) const;
    bool saveFileAtDoc(const std::string& data, const std::string& name) const;
    bool deleteFileAtDoc(const std::string& name) const;

    std::vector<std::string> getCrashPostConfigs() const;   // the names of all that may be configurations
    std::string configNameOf(const MyPostEntity& report) const;
    /// Writes the configuration, and those of its files that aren't there yet.
    bool entityToFile(const MyPostEntity& report, const std::string& name) const;
    std::optional<MyPostEntity> getEntity(const std::string& name) const;

    static std::string toJSON(const MyPostEntity& report);
    std::optional<MyPostEntity> fromJSON(const std::string& text) const;   // leaves out the files that are gone

private:
    std::string _docPath;
};

}
