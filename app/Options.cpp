#include "app/Options.h"

#include <charconv>
#include <cstdio>
#include <cstring>
#include <utility>

#include <arpa/inet.h>
#include <getopt.h>

namespace app {
namespace {

constexpr const char* help = R"(Usage: client [OPTIONS] [GAME]
Plays the game in the folder GAME, which holds config.json and src/main.lua ("game" if it is left out).

  --offscreen        no window and no sound
  --size WxH         pixels of the window, instead of what the game wants
  --tablet           be a tablet, not a phone
  --frames N         end after so many frames
  --fixed-step       every frame is 1/60 s of the game, and follows the last one at once
  --screenshot FILE  write the last frame to FILE, as PNG
  --stats            say at the end how long the frames took
  --open URL         hand the game this link once it has started, as another application would
  --data DIR         where the game's own files and settings go, instead of the user's folders
  --console PORT     take commands from this machine on that TCP port, such as "touch tap 320 750" or "help"
  --console-at IP    let the debug console listen there instead of on 127.0.0.1; it asks nobody for a password
  --help             show this
)";

/// Reads a whole number above 0 and answers what follows it, or null.
const char* readNumber(const char* text, auto& number)
{
    auto [rest, error] = std::from_chars(text, text + std::strlen(text), number);
    return error == std::errc() && number > 0 ? rest : nullptr;
}

bool readOnlyNumber(const char* text, auto& number)
{
    const char* rest = readNumber(text, number);
    return rest && !*rest;
}

bool readSize(const char* text, std::optional<Options::Size>& size)
{
    constexpr int largest = 16384;
    size.emplace();
    const char* rest = readNumber(text, size->width);
    if (!rest || *rest != 'x' || !(rest = readNumber(rest + 1, size->height))) return false;
    return !*rest && size->width <= largest && size->height <= largest;
}

bool readAddress(const char* text, std::optional<std::uint32_t>& address)
{
    in_addr read;
    if (inet_pton(AF_INET, text, &read) != 1) return false;
    address = ntohl(read.s_addr);
    return true;
}

}

Options readOptions(int argc, char* argv[])
{
    static constexpr option names[] = {{"offscreen", no_argument, nullptr, 'o'},
        {"size", required_argument, nullptr, 's'}, {"tablet", no_argument, nullptr, 'b'},
        {"frames", required_argument, nullptr, 'f'}, {"fixed-step", no_argument, nullptr, 'x'},
        {"screenshot", required_argument, nullptr, 'p'}, {"stats", no_argument, nullptr, 't'},
        {"open", required_argument, nullptr, 'u'}, {"data", required_argument, nullptr, 'd'},
        {"console", required_argument, nullptr, 'c'}, {"console-at", required_argument, nullptr, 'a'},
        {"help", no_argument, nullptr, 'h'}, {}};
    Options options;
    auto refuse = [&](const char* message, const char* text) {
        std::fprintf(stderr, message, text);
        options.exitStatus = 1;
        return options;
    };
    optind = 1;
    for (int name; (name = getopt_long(argc, argv, "", names, nullptr)) != -1;) {
        switch (name) {
        case 'o': options.offscreen = true; break;
        case 'b': options.tablet = true; break;
        case 'x': options.fixedStep = true; break;
        case 't': options.stats = true; break;
        case 'p': options.screenshot = optarg; break;
        case 'u': options.url = optarg; break;
        case 'd': options.data = optarg; break;
        case 's':
            if (!readSize(optarg, options.size))
                return refuse("--size takes a size such as 960x640, not '%s'\n", optarg);
            break;
        case 'f':
            if (!readOnlyNumber(optarg, options.frames))
                return refuse("--frames takes a number above 0, not '%s'\n", optarg);
            break;
        case 'c':
            if (!readOnlyNumber(optarg, options.consolePort))
                return refuse("--console takes a port from 1 to 65535, not '%s'\n", optarg);
            break;
        case 'a':
            if (!readAddress(optarg, options.consoleAddress))
                return refuse("--console-at takes an address such as 0.0.0.0, not '%s'\n", optarg);
            break;
        case 'h':
            std::fputs(help, stdout);
            options.exitStatus = 0;
            return options;
        default: options.exitStatus = 1; return options;   // getopt has said why
        }
    }
    // "--open %u GAME" in a desktop entry loses its "%u" where the player starts the game from a menu.
    const bool isGame = optind == argc && !options.url.empty() && options.url.find("://") == options.url.npos;
    if (isGame) options.game = std::exchange(options.url, {});
    if (optind < argc) options.game = argv[optind++];
    if (optind < argc) return refuse("one game at a time: what is '%s'?\n", argv[optind]);
    return options;
}

}
