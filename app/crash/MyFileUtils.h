#pragma once

#include "app/crash/MyPostEntity.h"

#include <mutex>
#include <optional>
#include <vector>

namespace app {

/// Saves reports in the documents folder until they are sent. A report consists of a configuration "NAME.cfg" and the
/// files that are listed in it. The game's own files are in the same folder. `getEntity` recognises the files of
/// reports, and no other file is changed. Any thread may use this class.
class MyFileUtils {
public:
    explicit MyFileUtils(std::string docPath) : _docPath(std::move(docPath)) {}   // ends in "/"

    std::string getDocPath(const std::string& name) const { return _docPath + name; }
    bool isFileExistAtDoc(const std::string& name) const;
    std::optional<std::string> readFileAtDoc(const std::string& name) const;
    bool saveFileAtDoc(const std::string& data, const std::string& name) const;
    bool deleteFileAtDoc(const std::string& name) const;
    bool renameFileAtDoc(const std::string& from, const std::string& to) const;   // replaces an existing file

    /// Names of all .cfg files, which may also be files of the game.
    std::vector<std::string> getCrashPostConfigs() const;
    /// Saves a report and returns the name of its configuration. Replaces only an older copy of the same report. If
    /// other files have its names, its own get a number.
    std::string saveReport(MyPostEntity& report) const;
    void deleteReport(const std::string& configName) const;
    /// Writes the configuration, and those of its files that don't exist yet.
    bool entityToFile(const MyPostEntity& report, const std::string& name) const;
    /// Reads a report, or returns nothing if the file isn't one. Leaves out files that are missing, or that the game
    /// has overwritten.
    std::optional<MyPostEntity> getEntity(const std::string& name) const;

    static std::string toJSON(const MyPostEntity& report);
    static std::optional<MyPostEntity> fromJSON(const std::string& text);   // its files have no data yet

private:
    bool isFree(const MyPostEntity& report, int number) const;

    std::string _docPath;
    mutable std::mutex _mutex;   // locked while a report is saved or deleted
};

}
