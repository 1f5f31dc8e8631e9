#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace app {

/// The options from the command line.
struct Options {
    std::string game = "game", data, screenshot, url;
    bool offscreen = false, tablet = false, fixedStep = false, stats = false;
    unsigned frames = 0;             // 0: until the game ends
    std::uint16_t consolePort = 0;   // 0: only scripts can open the console
    struct Size {
        int width, height;
    };
    std::optional<Size> size;
    std::optional<std::uint32_t> consoleAddress;   // IPv4
    std::optional<int> exitStatus;                 // set if the client has to end at once, after --help or a mistake
};

Options readOptions(int argc, char* argv[]);

}
