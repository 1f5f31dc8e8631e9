#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace app {

/// How a game wants to be started: its config.json. Whatever that leaves out stays as it is here.
struct Config {
    int width = 960, height = 640;   // of the window, in pixels
    std::string name;                // title of the window; the name of the folder if it is left out
    std::string id;                  // names the folders of its saves; the name if it is left out
    std::string orientation;         // "portrait" or "landscape" turns the window that way
    std::string entry = "src/main.lua";
    std::string key, sign;                                    // of signed files: both or none
    std::optional<std::array<std::uint32_t, 4>> pictureKey;   // of encrypted CCZ pictures: 32 hexadecimal digits

    // What the services need: see docs/services.md.
    std::string version = "1.0";
    std::vector<std::string> icons;            // pictures of the game, in several sizes
    std::string crashServer, feedbackServer;   // such as "https://example.org"; nothing is sent without
    std::string chatAppId = "wx0000000000000000";
    std::string microblogAppKey = "0000000000", microblogServer;
    std::string tesselAppId = "tl00000000000000000000000000000000";
};

/// Reads the config.json in the folder. Each mistake in it is one log line.
Config readConfig(const std::string& folder);

}
