#include "platform/linux/LinuxStorage.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cmath>
#include <csignal>

#include <sys/resource.h>

using namespace platform;
using namespace std::string_literals;

namespace {

std::span<const std::uint8_t> bytes(const std::string& text)
{
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

/// Sets an environment variable until it is destroyed.
class Variable {
public:
    Variable(const char* name, const std::string& value) : _name(name)
    {
        if (const char* old = std::getenv(name)) _old = old;
        setenv(name, value.c_str(), 1);
    }
    ~Variable() { _old ? setenv(_name, _old->c_str(), 1) : unsetenv(_name); }
    Variable(const Variable&) = delete;

private:
    const char* _name;
    std::optional<std::string> _old;
};

TEST(Storage, KeepsTheTypesOfSettings)
{
    const TemporaryFolder folder;
    const std::pair<std::string, Setting> settings[]{{"sound", true}, {"level", -3}, {"volume", 0.1f}, {"score", 1e300},
        {"without end", INFINITY}, {"debt", -HUGE_VAL}, {"every digit", 0.9868011474609375 / 7}, {"tiny", 5e-324},
        {"time", 1798289097.1234567}, {"third", 100 / 3.0}, {"name", "Zo\xC3\xAB \"x\"\n\0\xFF"s}, {"", ""s}};
    {
        LinuxStorage storage({.data = folder.path()});
        for (const auto& [key, value] : settings) storage.set(key, value);
        storage.set("gone", 1);
        storage.remove("gone");
    }
    const LinuxStorage storage({.data = folder.path()});
    for (const auto& [key, value] : settings) EXPECT_EQ(value, storage.get(key)) << key;
    EXPECT_EQ(std::nullopt, storage.get("gone"));
}

TEST(Storage, SavesSettingsSoonAfterAChange)
{
    const TemporaryFolder folder;
    LinuxStorage storage({.data = folder.path()});
    storage.set("level", 7);
    const double changed = monotonicSeconds();
    while (!std::filesystem::exists(folder / "settings.json") && monotonicSeconds() < changed + 60)
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_EQ(R"({"level":{"int":7}})", folder.read("settings.json"));
}

TEST(Storage, ReportsWhetherSettingsWereSaved)
{
    const TemporaryFolder folder;
    const std::string data = folder / "data";
    LinuxStorage storage({.data = data});
    storage.set("level", 7);
    std::filesystem::remove_all(data);
    folder.write("data", "in the way");
    EXPECT_FALSE(storage.flush());
    std::filesystem::remove(data);
    EXPECT_TRUE(storage.flush()) << "it was not forgotten, and the folder is made again";
    EXPECT_EQ(R"({"level":{"int":7}})", folder.read("data/settings.json"));
    EXPECT_TRUE(std::filesystem::is_directory(storage.documentsPath()));
}

TEST(Storage, KeepsSettingsThatCannotBeRead)
{
    const TemporaryFolder folder;
    const auto play = [&] {
        LinuxStorage storage({.data = folder.path()});
        EXPECT_EQ(std::nullopt, storage.get("gold"));
        storage.set("level", 1);
    };
    folder.write("settings.json", R"({"gold":{"int":5000})");
    play();
    EXPECT_EQ(R"({"gold":{"int":5000})", folder.read("settings.json.damaged"));
    EXPECT_EQ(R"({"level":{"int":1}})", folder.read("settings.json"));

    for (const char* name : {"settings.json", "settings.json.damaged"}) std::filesystem::remove(folder / name);
    folder.write("settings.json/in a folder", "");   // a folder, as an example of a file that can't be read
    play();
    EXPECT_TRUE(std::filesystem::exists(folder / "settings.json.damaged/in a folder"));
    EXPECT_EQ(R"({"level":{"int":1}})", folder.read("settings.json"));

    const char* foreign = R"({"theme": "dark", "window": {"x": 5}})";
    folder.write("settings.json", foreign);
    play();
    EXPECT_TRUE(std::filesystem::exists(folder / "settings.json.damaged/in a folder"));
    EXPECT_EQ(foreign, folder.read("settings.json.damaged.2"));
}

TEST(Storage, RemovesTemporaryFilesOfAKilledGame)
{
    const TemporaryFolder folder;
    for (const char* part : {".part-1-1", "documents/.part-1-1", "documents/sandbox/chat/.part-1-1"})
        folder.write(part, "half");
    folder.write("photos/.part-1-1", "none of the game's");
    const LinuxStorage storage({.data = folder.path()});
    EXPECT_FALSE(storage.isTaken());
    EXPECT_FALSE(std::filesystem::exists(folder / ".part-1-1"));
    EXPECT_FALSE(std::filesystem::exists(folder / "documents/.part-1-1"));
    EXPECT_FALSE(std::filesystem::exists(folder / "documents/sandbox/chat/.part-1-1"));
    EXPECT_TRUE(std::filesystem::exists(folder / "photos/.part-1-1"));

    folder.write("documents/.part-1-1", "half");
    EXPECT_TRUE(LinuxStorage({.data = folder.path()}).isTaken());
    EXPECT_TRUE(std::filesystem::exists(folder / "documents/.part-1-1"));
}

TEST(Storage, PassesLinksToTheRunningClient)
{
    const TemporaryFolder folder;
    const Options options{.data = folder / std::string(200, 'x')};   // longer than the path of a socket may be
    EXPECT_FALSE(callRunningClient(options, "game://level/3"));
    folder.write(std::string(200, 'x') + "/.running", "");   // left over by a client that was killed
    {
        const LinuxStorage storage(options);
        for (const char* link : {"game://level/3", ""}) {
            EXPECT_TRUE(callRunningClient(options, link));
            EXPECT_EQ(link, storage.instance().nextLink());
            EXPECT_EQ(std::nullopt, storage.instance().nextLink());
        }
    }
    EXPECT_FALSE(callRunningClient(options, "game://level/3"));
}

TEST(Storage, WaitsForAClientThatIsEnding)
{
    const TemporaryFolder folder;
    std::optional<LinuxStorage> dying(std::in_place, Options{.data = folder.path()});
    const std::jthread end([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        dying.reset();
    });
    EXPECT_FALSE(LinuxStorage({.data = folder.path()}).isTaken());
}

TEST(Storage, ReadsTheValidPartOfDamagedSettings)
{
    const std::string good = R"("good": {"int": 1})";
    const std::pair<std::string, std::optional<Setting>> files[]{
        {"{" + good + "}", 1},
        {R"({"a": 1, "b": {"int": 1.5}, "c": {"int": 99999999999}, "d": {"word": 1}, "e": {}, "f": {"bool": null}, )" +
                good + "}",
            1},
        {"", {}},
        {"{" + good, {}},
        {"[" + good + "]", {}},
        {std::string(1 << 20, '['), {}},
        {"\0\xFF\xFE"s, {}},
    };
    for (const auto& [text, expected] : files) {
        const TemporaryFolder folder;
        folder.write("settings.json", text);
        const LinuxStorage storage({.data = folder.path()});
        EXPECT_EQ(expected, storage.get("good")) << text.substr(0, 100);
        for (const char* key : {"a", "b", "c", "d", "e", "f"}) EXPECT_EQ(std::nullopt, storage.get(key)) << key;
    }
}

TEST(Storage, NamesFoldersOfTheUserAfterTheGame)
{
    const TemporaryFolder home;
    const Variable variables[]{{"HOME", home.path()}, {"XDG_CACHE_HOME", home / "cache"}, {"XDG_DATA_HOME", ""},
        {"XDG_CONFIG_HOME", "relative, so it does not count"}};
    for (const auto& [id, folder] :
        {std::pair{"My Game: 2.0"s, "My Game: 2.0"s}, {"../../etc", "etc"}, {"a\\..\\b", "a\\..\\b"}, {"..", "game"},
            {"..\0x"s, "game"}, {"x/", "game"}, {"", "game"}, {"a\0b"s, "a"}}) {
        LinuxStorage storage({.game = "some/game", .name = "Title", .id = id});
        EXPECT_EQ(std::filesystem::current_path() / "some/game/", storage.bundlePath());
        EXPECT_EQ(home / ".local/share/" + folder + "/", storage.documentsPath());
        EXPECT_EQ(home / "cache/" + folder + "/", storage.cachesPath());
        EXPECT_TRUE(std::filesystem::is_directory(storage.documentsPath()));
        EXPECT_TRUE(std::filesystem::is_directory(storage.cachesPath()));
        storage.set("a", 1);
        EXPECT_TRUE(storage.flush());
        EXPECT_TRUE(std::filesystem::exists(home / ".config/" + folder + "/settings.json"));
    }
}

TEST(WriteFile, WritesTheWholeFileOrKeepsTheOldOne)
{
    const TemporaryFolder folder;
    folder.write("old", "a longer text than the new one");
    std::filesystem::create_directory(folder / "folder");
    EXPECT_TRUE(writeFile(folder / "new", bytes("new")));
    EXPECT_TRUE(writeFile(folder / "old", bytes("new")));
    EXPECT_TRUE(writeFile(folder / "empty", {}));
    EXPECT_FALSE(writeFile(folder / "folder", bytes("new")));
    EXPECT_FALSE(writeFile(folder / "missing/file", bytes("new")));
    EXPECT_FALSE(writeFile("/dev/null", bytes("new")));
    EXPECT_FALSE(writeFile("", bytes("new")));

    EXPECT_EQ("new", folder.read("new"));
    EXPECT_EQ("new", folder.read("old"));
    EXPECT_EQ("", folder.read("empty"));
    const std::filesystem::directory_iterator files(folder.path());
    EXPECT_EQ(4, std::distance(begin(files), end(files))) << "nothing may be left beside them";
}

TEST(WriteFile, KeepsTheOldFileOnAFullDisk)
{
    const TemporaryFolder folder;
    folder.write("save", "good");
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{1000, before.rlim_max};   // the largest size of a file, so that only a part can be written
    setrlimit(RLIMIT_FSIZE, &full);
    const bool isWritten = writeFile(folder / "save", bytes(std::string(2000, 'x')));
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_FALSE(isWritten);
    EXPECT_EQ("good", folder.read("save"));
}

TEST(WriteFile, KeepsLinksAndModes)
{
    const TemporaryFolder folder;
    folder.write("elsewhere/real", "old");
    std::filesystem::permissions(folder / "elsewhere/real", std::filesystem::perms(0600));
    std::filesystem::create_symlink("elsewhere/real", folder / "link");
    EXPECT_TRUE(writeFile(folder / "link", bytes("new")));
    EXPECT_TRUE(std::filesystem::is_symlink(folder / "link"));
    EXPECT_EQ("new", folder.read("elsewhere/real"));
    EXPECT_EQ(std::filesystem::perms(0600), std::filesystem::status(folder / "link").permissions());
}

TEST(WriteFile, IgnoresTemporaryFilesOfAKilledProcess)
{
    const TemporaryFolder folder;
    for (int number = 0; number < 500; ++number)   // with the same process ID, which happens in containers
        folder.write(".part-" + std::to_string(getpid()) + "-" + std::to_string(number), "half");
    EXPECT_TRUE(writeFile(folder / "new", bytes("new")));
    EXPECT_EQ("new", folder.read("new"));
}

}
