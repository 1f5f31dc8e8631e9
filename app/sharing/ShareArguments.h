#pragma once

#include "app/NativeBridge.h"
#include "app/sharing/SharedImage.h"

namespace app {

/// The arguments of the script functions `shareText` and `shareImage`. A missing argument is passed on as missing.
struct ShareArguments {
    explicit ShareArguments(const NativeArguments& table);

    std::optional<platform::Bytes> file() const;
    std::optional<SharedImage> image() const;   // the decoded file

    std::optional<std::string> text, comment;
    std::string filename;
    int scene;   // where the other application shows the message
};

}
