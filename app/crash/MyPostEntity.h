#pragma once

#include <map>
#include <string>

namespace app {

using Entries = std::map<std::string, std::string>;

/// Each key, `between`, its value and `after`.
std::string joinEntries(const Entries& entries, std::string_view between, std::string_view after);

/// A file that goes along with a report.
struct MyFileForm {
    std::string data;
    std::string uploadType;   // its MIME type
};

/// One report to the crash service.
struct MyPostEntity {
    Entries params, userDesc, basicInfo;
    std::map<std::string, MyFileForm> files;   // by the names that they have among the documents

    std::string param(const std::string& key) const;   // empty if there is none
    std::string identity() const { return param("identify"); }
    /// The identity as the beginning of a file's name. Scripts choose it, so it may be a path or a whole traceback.
    std::string fileStem() const;
    std::string configName() const { return fileStem() + ".cfg"; }
    bool isLike(const MyPostEntity& other) const;   // about the same thing: one of them is enough to keep
    void setFile(const std::string& name, std::string data, std::string uploadType = "text/plain");

    static constexpr char boundary[] = "---------------------FPEZDYJOIOANWNYRZG";
    std::string multipartBody() const;
};

}
