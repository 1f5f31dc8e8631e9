#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace app {

/// The content of a game's config.json. Missing keys keep these defaults.
struct Config {
    int width = 960, height = 640;   // of the window, in pixels
    std::string name;                // title of the window; by default, the name of the folder
    std::string id;                  // name of the folders for its saved data; by default, `name`
    std::string orientation;         // "portrait" or "landscape" swaps width and height if necessary
    std::string entry = "src/main.lua";
    std::string key, sign;                                    // of signed files: both or none
    std::optional<std::array<std::uint32_t, 4>> pictureKey;   // of encrypted CCZ images: 32 hexadecimal digits

    // Settings of the services: see docs/services.md.
    std::string version = "1.0";
    std::vector<std::string> icons;            // image files of the game's icon, in several sizes
    std::string crashServer, feedbackServer;   // such as "https://example.org"; if empty, nothing is sent
    std::string chatAppId = "wx0000000000000000";
    std::string microblogAppKey = "0000000000", microblogServer;
    std::string tesselAppId = "tl00000000000000000000000000000000";
};

/// Reads the config.json in the folder. Logs a line for each mistake in it.
Config readConfig(const std::string& folder);

}
