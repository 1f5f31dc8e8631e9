#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace app {

/// What the command line asks for.
struct Options {
    std::string game = "game", data, screenshot, url;
    bool offscreen = false, tablet = false, fixedStep = false, stats = false;
    unsigned frames = 0;             // 0: until the game ends
    std::uint16_t consolePort = 0;   // 0: the console opens only if a script says so
    struct Size {
        int width, height;
    };
    std::optional<Size> size;
    std::optional<std::uint32_t> consoleAddress;   // IPv4
    std::optional<int> exitStatus;                 // everything is said: nothing is to be started
};

Options readOptions(int argc, char* argv[]);

}
