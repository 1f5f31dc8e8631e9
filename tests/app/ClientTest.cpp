#include "app/Client.h"

#include "platform/linux/LinuxStorage.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <filesystem>

#include <unistd.h>

namespace {

/// The name ends in DeathTest, so that GoogleTest runs these tests first. They fork, which isn't safe once OpenGL has
/// started threads.
struct ClientDeathTest : testing::Test {
    /// Runs the client, and ends the process with its exit status. Call it only in a child process.
    void play(std::vector<std::string> arguments)
    {
        arguments.insert(arguments.begin(), {"client", "--offscreen", "--data", data.path()});
        std::vector<char*> pointers;
        for (auto& argument : arguments) pointers.push_back(argument.data());
        std::exit(app::runClient(int(pointers.size()), pointers.data()));
    }

    const TemporaryFolder data;
};

struct Start {
    std::vector<std::string> arguments;
    int status;
    const char* message;   // on standard error
};

TEST_F(ClientDeathTest, PrintsOneLineIfItCannotStart)
{
    for (auto& [arguments, status, message] : std::initializer_list<Start>{
             {{"--size", "12"}, 1, "^--size takes a size such as 960x640, not '12'\n$"},
             {{"--size", "0x5"}, 1, "^--size takes"},
             {{"--size", "99999x5"}, 1, "^--size takes"},
             {{"--frames", "-1"}, 1, "^--frames takes a number above 0, not '-1'\n$"},
             {{"--console", "65536"}, 1, "^--console takes a port from 1 to 65535, not '65536'\n$"},
             {{"--console-at", "anywhere"}, 1, "^--console-at takes an address"},
             {{"--nonsense"}, 1, "^client: unrecognized option '--nonsense'\n$"},
             {{"one", "two"}, 1, "^one game at a time: what is 'two'\\?\n$"},
             {{"/nowhere"}, 1, "^There is no game in '/nowhere': No such file or directory\n$"},
             {{"app/files/empty"}, 1, "^The game's 'src/main.lua' is missing or empty, or can't be read.\n$"},
             {{"app/files/locked"}, 1, "^The game's 'src/main.lua' is missing or empty, or can't be read.\n$"},
             {{"--help"}, 0, "^$"},
         })
        EXPECT_EXIT(play(arguments), testing::ExitedWithCode(status), message);
}

TEST_F(ClientDeathTest, AppliesTheConfigurationAndTheOptions)
{
    const std::string picture = data / "last";
    EXPECT_EXIT(play({"--fixed-step", "app/files/counting"}), testing::ExitedWithCode(40), "");
    EXPECT_EXIT(play({"--fixed-step", "--size", "50x20", "app/files/counting"}), testing::ExitedWithCode(50), "");
    EXPECT_EXIT(play({"--fixed-step", "--frames", "3", "--screenshot", picture, "app/files/counting"}),
        testing::ExitedWithCode(0), "");
    EXPECT_GT(std::filesystem::file_size(picture), 0u);

    const auto playWithoutAGame = [&] {   // like ./run in another folder
        setenv("SAMPLE_GAME", "app/files/counting", 1);
        play({"--fixed-step"});
    };
    EXPECT_EXIT(playWithoutAGame(), testing::ExitedWithCode(40), "");

    // If a script fails at the start, the game goes on. With --frames, the exit status shows that a game can't start.
    EXPECT_EXIT(play({"--fixed-step", "--frames", "3", "app/files/broken"}), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(play({"--fixed-step", "--frames", "3", "app/files/mistyped"}), testing::ExitedWithCode(1), "");
    EXPECT_EXIT(play({"--fixed-step", "--frames", "3", "app/files/idle"}), testing::ExitedWithCode(1),
        "has no function 'init'");
}

TEST_F(ClientDeathTest, ContinuesIfNoProcessReadsItsOutput)
{
    const auto playIntoBrokenPipe = [&] {
        int ends[2];
        ASSERT_EQ(0, pipe(ends));
        close(ends[0]);
        dup2(ends[1], STDOUT_FILENO);
        play({"--fixed-step", "--frames", "3", "app/files/broken"});
    };
    EXPECT_EXIT(playIntoBrokenPipe(), testing::ExitedWithCode(0), "");
}

TEST_F(ClientDeathTest, CountsTheFramesOfATransition)
{
    EXPECT_EXIT(play({"--fixed-step", "--frames", "10", "app/files/fading"}), testing::ExitedWithCode(0), "^10$");
}

// The second run finds the settings that the first one has saved.
TEST_F(ClientDeathTest, SendsEventsToScriptsWhenItIsClosed)
{
    for (const std::string times : {"0", "1"})
        EXPECT_EXIT(play({"app/files/closing"}), testing::ExitedWithCode(0),
            "^" + times + ": enter enterTransitionFinish background exit cleanup $");
}

TEST_F(ClientDeathTest, SavesSettingsIfAScriptEndsTheProcess)
{
    for (const int times : {1, 2}) EXPECT_EXIT(play({"app/files/leaving"}), testing::ExitedWithCode(times), "");
}

TEST_F(ClientDeathTest, KeepsItsSettingsWhenItsTitleChanges)
{
    std::filesystem::copy("app/files/leaving", data / "game", std::filesystem::copy_options::recursive);
    const auto playAtHome = [&] {
        for (const char* folder : {"XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_CONFIG_HOME"}) unsetenv(folder);
        setenv("HOME", data.path().c_str(), 1);
        play({"--data", "", data / "game"});
    };
    for (const auto& [title, times] : {std::pair("Towers", 1), {"Towers and Walls", 2}}) {
        data.write("game/config.json", R"({"id": "towers", "name": ")" + std::string(title) + "\"}");
        EXPECT_EXIT(playAtHome(), testing::ExitedWithCode(times), "");
    }
}

TEST_F(ClientDeathTest, PrefersDownloadedFiles)
{
    data.write("documents/resource/src/main.lua", "os.exit(7)");
    EXPECT_EXIT(play({"app/files/counting"}), testing::ExitedWithCode(7), "");

    // The game was killed while it moved the files of the next version into place.
    const std::string staging = data / "documents/resource/next";
    data.write("documents/resource/next/src/main.lua", "os.exit(8)");
    std::filesystem::create_directory_symlink(staging, data / "documents/unfinished-update");
    EXPECT_EXIT(play({"app/files/counting"}), testing::ExitedWithCode(8), "");
}

TEST_F(ClientDeathTest, FindsTheFontsOfTheGame)
{
    std::filesystem::create_directories(data / "game/res/fonts");
    std::filesystem::copy_file("games/text/res/fonts/MicroHei.ttf", data / "game/res/fonts/Towers.ttf");
    data.write("game/src/main.lua", R"lua(
        local function width(font) return cc.Label:createWithSystemFont('towers', font, 40):getContentSize().width end
        os.exit(width 'Towers' ~= width 'Sans' and 7 or 8)
    )lua");
    EXPECT_EXIT(play({data / "game"}), testing::ExitedWithCode(7), "");
}

TEST_F(ClientDeathTest, AdvancesSoundsWithGameTimeWhenOffscreen)
{
    EXPECT_EXIT(play({"--fixed-step", "--frames", "9", "app/files/sounding"}), testing::ExitedWithCode(12), "^$");
    EXPECT_EXIT(play({"--frames", "3000", "app/files/sounding"}), testing::ExitedWithCode(12), "^$");
}

TEST_F(ClientDeathTest, ProvidesTheStoreSharingAndErrorReportsToScripts)
{
    const std::vector<std::string> arguments{"--fixed-step", "--frames", "100", "app/files/shopping"};
    EXPECT_EXIT(play(arguments), testing::ExitedWithCode(7), "no money has moved");
    const std::string device = data.read("documents/device-id");
    EXPECT_EXIT(play(arguments), testing::ExitedWithCode(8), "");

    EXPECT_EQ("hello", data.read("documents/sandbox/chat/0002/text.txt"));
    EXPECT_EQ(
        R"json([{"ParamDictionary":{"client_v":"1.0(app_store)","error_type":"SCRIPT_ERROR","identify":"oops",)json"
        R"("os_type":"IOS","project":"q27","uid":")" +
            device +
            R"("},"FileArray":[)"
            R"({"Name":"oops.di","UploadType":"text/plain"},{"Name":"oops.script","UploadType":"text/plain"}]}])",
        data.read("documents/oops.cfg"));
}

TEST_F(ClientDeathTest, PassesALinkToTheGame)
{
    EXPECT_EXIT(play({"--frames", "100", "--open", "wx0123456789abcdef://response/3/4", "app/files/opening"}),
        testing::ExitedWithCode(34), "");
}

TEST_F(ClientDeathTest, PassesALinkToTheRunningGame)
{
    const platform::LinuxStorage running({.data = data.path()});
    const std::string game = "app/files/counting";
    EXPECT_EXIT(play({"--open", "game://level/3", game}), testing::ExitedWithCode(0), "already running");
    EXPECT_EXIT(play({"--open", game}), testing::ExitedWithCode(0), "already running") << "from a menu, without a link";
    EXPECT_EXIT(play({"--frames", "3", game}), testing::ExitedWithCode(1), "already running");
    EXPECT_EQ("game://level/3", running.instance().nextLink());
    EXPECT_EQ("", running.instance().nextLink());
    EXPECT_EQ(std::nullopt, running.instance().nextLink());
}

// The first run ends in onVerifyCheck, the second run is notified of the same purchase, and the third one of none.
TEST_F(ClientDeathTest, ReportsAnInterruptedPurchaseInTheNextRun)
{
    for (const int status : {1, 2, 0})
        EXPECT_EXIT(play({"--fixed-step", "--frames", "10", "app/files/paying"}), testing::ExitedWithCode(status), "");
}

TEST_F(ClientDeathTest, ShowsEncryptedPictures)
{
    data.write("game/config.json", R"({"pictureKey": "11111111222222223333333344444444"})");
    data.write("game/src/main.lua", "os.exit(cc.Sprite:create 'hero.pvr.ccz' and 7 or 8)");
    std::filesystem::copy_file("image/files/encrypted.pvr.ccz", data / "game/hero.pvr.ccz");
    EXPECT_EXIT(play({data / "game"}), testing::ExitedWithCode(7), "");
}

TEST_F(ClientDeathTest, PlaysASignedGame) { EXPECT_EXIT(play({"app/files/signed"}), testing::ExitedWithCode(7), ""); }

}
