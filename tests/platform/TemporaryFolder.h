#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

/// A folder that is deleted at the end of the test.
class TemporaryFolder {
public:
    TemporaryFolder()
    {
        std::string name = std::filesystem::temp_directory_path() / "platform-XXXXXX";
        _path = mkdtemp(name.data());
    }
    ~TemporaryFolder()
    {
        std::error_code ignored;   // a thread of the game may still be saving files there
        std::filesystem::remove_all(_path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;

    std::string operator/(const std::string& file) const { return _path / file; }
    std::string path() const { return _path; }

    std::string read(const std::string& file) const
    {
        return {std::istreambuf_iterator<char>(std::ifstream(_path / file).rdbuf()), {}};
    }
    void write(const std::string& file, const std::string& text) const
    {
        create_directories((_path / file).parent_path());
        std::ofstream(_path / file) << text;
    }

private:
    std::filesystem::path _path;
};
