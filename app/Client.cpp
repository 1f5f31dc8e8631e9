#include "app/Client.h"

#include "app/AppDelegate.h"
#include "app/FrameWatch.h"
#include "app/Options.h"
#include "app/store/CIAPMgr.h"
#include "engine/audio/mixer/Mixer.h"
#include "engine/scene/console/Console.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"
#include "platform/Platform.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include <fcntl.h>

namespace fs = std::filesystem;

namespace app {
namespace {

/// Makes sure that problems with the output don't harm the game. A broken pipe or a file at its size limit would end
/// the process. If an output is closed, the next file that is opened would get its descriptor, and then its lines.
void secureOutput()
{
    for (const int signal : {SIGPIPE, SIGXFSZ}) std::signal(signal, SIG_IGN);
    for (const int stream : {0, 1, 2})
        if (fcntl(stream, F_GETFD) < 0) open("/dev/null", O_RDWR);
}

/// The absolute path of the game. Empty, with a line on standard error, if there is none.
fs::path findGame(const std::string& folder)
{
    std::error_code problem;
    const fs::path game = fs::absolute(folder, problem);
    if (!problem && fs::is_directory(game, problem)) return game;
    if (!problem) problem = std::make_error_code(std::errc::not_a_directory);
    std::fprintf(stderr, "There is no game in '%s': %s\n", folder.c_str(), problem.message().c_str());
    return {};
}

/// Whether the caller expects a result, such as statistics or a screenshot. A client that is running already can't
/// deliver that.
bool isToBeWatched(const Options& options)
{
    return options.frames || options.stats || options.consolePort || !options.screenshot.empty();
}

ccaudio::Mixer::Output soundOutput(const Options& options)
{
    using enum ccaudio::Mixer::Output;
    if (!options.offscreen) return speakers;
    return options.fixedStep ? stepped : silence;
}

/// For scripts that end the process with os.exit, which skips the normal shutdown.
void savePurchasesAndSettings()
{
    if (auto* purchases = CIAPMgr::getInstance()) purchases->finishPurchases();
    if (auto* platform = platform::Platform::getInstance()) platform->storage().flush();
}

}

int runClient(int argc, char* argv[])
{
    secureOutput();
    const Options options = readOptions(argc, argv);
    if (options.exitStatus) return *options.exitStatus;
    const fs::path folder = findGame(options.game);
    if (folder.empty()) return 1;
    const Config config = readConfig(folder);
    const auto size = options.size.value_or(Options::Size{config.width, config.height});
    const platform::Options wanted{.game = folder,
        .data = options.data,
        .name = config.name,
        .id = config.id,
        .offscreen = options.offscreen,
        .width = size.width,
        .height = size.height,
        .fitsScreen = !options.size && !options.fixedStep,
        .fixedStep = options.fixedStep,
        .tablet = options.tablet};
    const auto platform = platform::Platform::create(wanted);
    if (!platform) return isToBeWatched(options) || !platform::callRunningClient(wanted, options.url);
    std::atexit(savePurchasesAndSettings);
    platform->textRenderer().registerFonts(folder / "res/fonts");
    ccaudio::Mixer::setOutput(soundOutput(options));

    if (options.consoleAddress) cc::Director::getInstance()->getConsole()->setAddress(*options.consoleAddress);
    AppDelegate game(config);
    cc::Director::getInstance()->setOpenGLView(cc::GLView::create(config.name));
    game.run();
    // Not earlier, because a command that taps needs a scene.
    if (options.consolePort) cc::Director::getInstance()->getConsole()->listenOnTCP(options.consolePort);
    if (!options.url.empty()) platform->runLoop().post([&] { platform->runLoop().onOpenURL(options.url); });
    FrameWatch frames(options, platform->runLoop());
    const int status = platform->runLoop().run();
    cc::Director::destroyInstance();   // the Director still exists if the player has closed the window
    const bool isComplete = frames.report() && (game.isPlayable() || !options.frames);
    return status == 0 && !isComplete ? 1 : status;
}

}
