#include "app/Options.h"

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <utility>

#include <arpa/inet.h>
#include <getopt.h>

namespace app {
namespace {

/// Reads an integer above 0. Returns the text after it, or null if there is no such number.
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

bool storeText(const char* text, std::string& out)
{
    out = text;
    return true;
}

bool readSize(const char* text, std::optional<Options::Size>& size)
{
    constexpr int largest = 16384;
    size.emplace();
    const char* rest = readNumber(text, size->width);
    if (!rest || *rest != 'x' || !readOnlyNumber(rest + 1, size->height)) return false;
    return size->width <= largest && size->height <= largest;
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
    const char* argument;   // its name in the help; null if the option takes none
    const char* help;
    bool (*take)(Options& options, const char* argument);   // false if the argument is invalid
    const char* wanted = nullptr;                           // describes valid arguments
};

constexpr Option known[] = {
    {"offscreen", nullptr, "no window and no sound", [](Options& options, auto) { return options.offscreen = true; }},
    {"size", "WxH", "size of the window in pixels, instead of the game's own",
        [](Options& options, auto text) { return readSize(text, options.size); }, "a size such as 960x640"},
    {"tablet", nullptr, "simulate a tablet instead of a phone",
        [](Options& options, auto) { return options.tablet = true; }},
    {"frames", "N", "end after N frames",
        [](Options& options, auto text) { return readOnlyNumber(text, options.frames); }, "a number above 0"},
    {"fixed-step", nullptr, "advance the game by 1/60 s in each frame, and draw frames without pauses",
        [](Options& options, auto) { return options.fixedStep = true; }},
    {"screenshot", "FILE", "write the last frame to FILE, as PNG",
        [](Options& options, auto text) { return storeText(text, options.screenshot); }},
    {"stats", nullptr, "print at the end how long the frames took",
        [](Options& options, auto) { return options.stats = true; }},
    {"open", "URL", "open URL in the game once it has started, as another application would do it",
        [](Options& options, auto text) { return storeText(text, options.url); }},
    {"data", "DIR", "folder for the game's saved files and settings, instead of the user's folders",
        [](Options& options, auto text) { return storeText(text, options.data); }},
    {"console", "PORT", R"(take commands from this machine on that TCP port, such as "touch tap 320 750" or "help")",
        [](Options& options, auto text) { return readOnlyNumber(text, options.consolePort); },
        "a port from 1 to 65535"},
    {"console-at", "IP", "let the debug console listen on this address instead of 127.0.0.1; it has no password",
        [](Options& options, auto text) { return readAddress(text, options.consoleAddress); },
        "an address such as 0.0.0.0"},
    {"help", nullptr, "show this",
        [](Options& options, auto) {
            options.exitStatus = 0;
            return true;
        }},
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
    option names[std::size(known) + 1]{};   // the last, empty one marks the end
    for (int i = 0; i < int(std::size(known)); ++i)
        names[i] = {known[i].name, known[i].argument ? required_argument : no_argument, nullptr, i};
    Options options;
    if (const char* sample = std::getenv("SAMPLE_GAME")) options.game = sample;   // set by ./run
    const auto refuse = [&](const char* message, auto... text) {
        std::fprintf(stderr, message, text...);
        options.exitStatus = 1;
        return options;
    };
    optind = 1;
    for (int i; (i = getopt_long(argc, argv, "", names, nullptr)) != -1;) {
        if (i == '?') {   // getopt has printed the reason
            options.exitStatus = 1;
            return options;
        }
        const Option& option = known[i];
        if (!option.take(options, optarg))
            return refuse("--%s takes %s, not '%s'\n", option.name, option.wanted, optarg);
        if (options.exitStatus) {
            showHelp();
            return options;
        }
    }
    // In a desktop entry, "--open %u GAME" becomes "--open GAME" if the player starts the game from a menu.
    const bool isGame = optind == argc && !options.url.empty() && options.url.find("://") == options.url.npos;
    if (isGame) options.game = std::exchange(options.url, {});
    if (optind < argc) options.game = argv[optind++];
    if (optind < argc) return refuse("one game at a time: what is '%s'?\n", argv[optind]);
    return options;
}

}
