#pragma once

#include <map>
#include <string>

namespace app {

using Entries = std::map<std::string, std::string>;

/// Joins all entries: for each one its key, `between`, its value and `after`.
std::string joinEntries(const Entries& entries, std::string_view between, std::string_view after);

/// A file that is attached to a report.
struct MyFileForm {
    std::string data;
    std::string uploadType;   // its MIME type
};

/// One report to the crash service.
struct MyPostEntity {
    Entries params, userDesc, basicInfo;
    std::map<std::string, MyFileForm> files;   // by their names in the documents folder

    std::string param(const std::string& key) const;   // empty if there is none
    std::string identity() const { return param("identify"); }
    /// The identity, converted to the beginning of a file name. Scripts choose the identity, so it may be a path or a
    /// whole traceback.
    std::string fileStem() const;
    std::string configName() const { return fileStem() + ".cfg"; }
    bool isLike(const MyPostEntity& other) const;   // reports the same problem, so one of the two is enough
    void setFile(const std::string& name, std::string data, std::string uploadType = "text/plain");

    static constexpr char boundary[] = "---------------------FPEZDYJOIOANWNYRZG";
    std::string multipartBody() const;
};

}
