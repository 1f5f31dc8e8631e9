#pragma once

#include "app/crash/MyPostEntity.h"

#include <mutex>
#include <optional>
#include <vector>

namespace app {

/// The reports that wait in the documents folder: each a configuration "NAME.cfg", and beside it the files that this
/// lists. The game keeps its own files there too: `getEntity` tells which are a report's, and the others aren't touched.
/// Any thread may use it.
class MyFileUtils {
public:
    explicit MyFileUtils(std::string docPath) : _docPath(std::move(docPath)) {}   // ends in "/"

    std::string getDocPath(const std::string& name) const { return _docPath + name; }
    bool isFileExistAtDoc(const std::string& name) const;
    std::optional<std::string> readFileAtDoc(const std::string& name) const;
    bool saveFileAtDoc(const std::string& data, const std::string& name) const;
    bool deleteFileAtDoc(const std::string& name) const;
    bool renameFileAtDoc(const std::string& from, const std::string& to) const;   // replaces what was there

    std::vector<std::string> getCrashPostConfigs() const;   // the names of all that may be configurations
    /// Saves a report where it takes the place of nothing but itself, and answers the name of its configuration. That and
    /// the names of its files get a number where they are taken.
    std::string saveReport(MyPostEntity& report) const;
    void deleteReport(const std::string& configName) const;
    /// Writes the configuration, and those of its files that aren't there yet.
    bool entityToFile(const MyPostEntity& report, const std::string& name) const;
    /// Leaves out the files that are gone, and those that the game has written since.
    std::optional<MyPostEntity> getEntity(const std::string& name) const;

    static std::string toJSON(const MyPostEntity& report);
    static std::optional<MyPostEntity> fromJSON(const std::string& text);   // its files have no data yet

private:
    bool isFree(const MyPostEntity& report, int number) const;

    std::string _docPath;
    mutable std::mutex _mutex;   // a report is saved or deleted as a whole
};

}
