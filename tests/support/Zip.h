#pragma once

#include "tests/platform/TemporaryFolder.h"

#include <minizip/zip.h>

#include <vector>

namespace test {

/// A zip archive of these names and contents. It is not compressed, so that a test can find a text in it to damage.
inline std::string zipped(const std::vector<std::pair<std::string, std::string>>& files)
{
    const TemporaryFolder folder;
    zipFile zip = zipOpen((folder / "zip").c_str(), APPEND_STATUS_CREATE);
    for (const auto& [name, content] : files) {
        zipOpenNewFileInZip(zip, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, 0, 0);
        zipWriteInFileInZip(zip, content.data(), content.size());
    }
    zipClose(zip, nullptr);
    return folder.read("zip");
}

}
