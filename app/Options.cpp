#include "app/Options.h"

#include <charconv>
#include <cstdio>
#include <cstring>
#include <utility>

#include <arpa/inet.h>
#include <getopt.h>

namespace app {
namespace {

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

struct Option {
    const char* name;
    const char* argument;   // as the help calls it; null where there is none
    const char* help;
    bool (*take)(Options& options, const char* argument);   // false for one that makes no sense
    const char* wanted = nullptr;                           // what makes sense
};

constexpr Option known[] = {
    {"offscreen", nullptr, "no window and no sound", [](Options& options, auto) { return options.offscreen = true; }},
    {"size", "WxH", "pixels of the window, instead of what the game wants",
        [](Options& options, auto text) { return readSize(text, options.size); }, "a size such as 960x640"},
    {"tablet", nullptr, "be a tablet, not a phone", [](Options& options, auto) { return options.tablet = true; }},
    {"frames", "N", "end after so many frames",
        [](Options& options, auto text) { return readOnlyNumber(text, options.frames); }, "a number above 0"},
    {"fixed-step", nullptr, "every frame is 1/60 s of the game, and follows the last one at once",
        [](Options& options, auto) { return options.fixedStep = true; }},
    {"screenshot", "FILE", "write the last frame to FILE, as PNG",
        [](Options& options, auto text) { return options.screenshot = text, true; }},
    {"stats", nullptr, "say at the end how long the frames took",
        [](Options& options, auto) { return options.stats = true; }},
    {"open", "URL", "hand the game this link once it has started, as another application would",
        [](Options& options, auto text) { return options.url = text, true; }},
    {"data", "DIR", "where the game's own files and settings go, instead of the user's folders",
        [](Options& options, auto text) { return options.data = text, true; }},
    {"console", "PORT", R"(take commands from this machine on that TCP port, such as "touch tap 320 750" or "help")",
        [](Options& options, auto text) { return readOnlyNumber(text, options.consolePort); },
        "a port from 1 to 65535"},
    {"console-at", "IP", "let the debug console listen there instead of on 127.0.0.1; it asks nobody for a password",
        [](Options& options, auto text) { return readAddress(text, options.consoleAddress); },
        "an address such as 0.0.0.0"},
    {"help", nullptr, "show this", [](Options& options, auto) { return options.exitStatus = 0, true; }},
};

void showHelp()
{
    std::puts(
        "Usage: client [OPTIONS] [GAME]\n"
        "Plays the game in the folder GAME, which holds config.json and src/main.lua (\"game\" if it is left out).\n");
    for (const Option& option : known) {
        const std::string call = option.argument ? std::string(option.name) + ' ' + option.argument : option.name;
        std::printf("  --%-15s  %s\n", call.c_str(), option.help);
    }
}

}

Options readOptions(int argc, char* argv[])
{
    option names[std::size(known) + 1]{};   // the last one ends them
    for (int i = 0; i < int(std::size(known)); ++i)
        names[i] = {known[i].name, known[i].argument ? required_argument : no_argument, nullptr, i};
    Options options;
    const auto refuse = [&](const char* message, auto... text) {
        std::fprintf(stderr, message, text...);
        options.exitStatus = 1;
        return options;
    };
    optind = 1;
    for (int i; (i = getopt_long(argc, argv, "", names, nullptr)) != -1;) {
        if (i == '?') return options.exitStatus = 1, options;   // getopt has said why
        const Option& option = known[i];
        if (!option.take(options, optarg))
            return refuse("--%s takes %s, not '%s'\n", option.name, option.wanted, optarg);
        if (options.exitStatus) return showHelp(), options;
    }
    // "--open %u GAME" in a desktop entry loses its "%u" where the player starts the game from a menu.
    const bool isGame = optind == argc && !options.url.empty() && options.url.find("://") == options.url.npos;
    if (isGame) options.game = std::exchange(options.url, {});
    if (optind < argc) options.game = argv[optind++];
    if (optind < argc) return refuse("one game at a time: what is '%s'?\n", argv[optind]);
    return options;
}

}
