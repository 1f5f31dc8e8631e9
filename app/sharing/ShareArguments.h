#pragma once

#include "app/NativeBridge.h"
#include "app/sharing/SharedImage.h"

namespace app {

/// The table that a script gives to `shareText` or `shareImage`. What it leaves out is passed on as missing.
struct ShareArguments {
    explicit ShareArguments(const NativeArguments& table);

    std::optional<platform::Bytes> file() const;
    std::optional<SharedImage> image() const;   // that the file holds

    std::optional<std::string> text, comment;
    std::string filename;
    int scene;   // where in the other application it appears
};

}
