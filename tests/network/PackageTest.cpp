#include "engine/network/Package.h"
#include "engine/file/FileUtils.h"
#include "tests/support/Stage.h"
#include "tests/support/Zip.h"

#include <gtest/gtest.h>

#include <atomic>
#include <climits>
#include <map>

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;
using test::zipped;

/// The number of file operations after which the process ends, as if it was killed during an update.
static std::atomic<int> stepsToLive = INT_MAX;   // atomic, because updates run on another thread

static void step()
{
    if (stepsToLive-- == 0) _exit(1);
}

// These replace the functions of the C library, and count the calls.
int rename(const char* from, const char* to) noexcept
{
    step();
    return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

int symlink(const char* to, const char* name) noexcept
{
    step();
    return symlinkat(to, AT_FDCWD, name);
}

int remove(const char* name) noexcept
{
    step();
    return unlinkat(AT_FDCWD, name, 0) && errno == EISDIR ? unlinkat(AT_FDCWD, name, AT_REMOVEDIR) : 0;
}

class Package : public testing::Test {
protected:
    using Files = std::map<std::string, std::string>;

    Package()
    {
        root.write("game/old", "as it was");
        root.write("game/folder/kept", "kept");
        root.write("other/secret", "secret");
        fs::create_directory_symlink(root / "other", root / "game/link");
    }
    std::string unpack(const std::string& archive)
    {
        downloads.write("package.zip", archive);
        return cc::network::unpack(downloads / "package.zip", root / "game/");
    }
    Files files() const
    {
        Files found;
        for (auto& entry : fs::recursive_directory_iterator(root.path()))
            if (const auto name = entry.path().lexically_relative(root.path()); entry.is_regular_file())
                found[name] = root.read(name);
        return found;
    }

    const test::Stage stage{1, 1};   // provides the folder for the link to an unfinished update
    TemporaryFolder root, downloads;
};

TEST_F(Package, AddsAndReplacesFiles)
{
    const std::string large(200'000, 'x');
    EXPECT_EQ("", unpack(zipped({{"./", ""}, {"empty/", ""}, {"old", "first"}, {"a/b/c", large}, {"/rooted", ""},
                      {"a/../folder/new", "new"}, {"old", "second"}, {R"(made\under\DOS)", "dos"}})));
    EXPECT_EQ((Files{{"game/old", "second"}, {"game/a/b/c", large}, {"game/rooted", ""}, {"game/folder/new", "new"},
                  {"game/folder/kept", "kept"}, {"game/made/under/DOS", "dos"}, {"other/secret", "secret"}}),
        files());
    EXPECT_TRUE(fs::is_directory(root / "game/empty"));
}

TEST_F(Package, ChangesNothingIfAnyPartIsDamagedOrUnsafe)
{
    auto with = [](const std::string& name) { return zipped({{"old", "changed"}, {name, "content"}}); };
    auto replaced = [](std::string archive, const std::string& text, const std::string& by) {
        for (std::size_t at; (at = archive.find(text)) != archive.npos;) archive.replace(at, text.size(), by);
        return archive;
    };
    const std::string sound = with("new");
    const std::string archives[] = {
        "",
        "no archive",
        sound.substr(0, sound.size() / 2),
        replaced(sound, "content", "CONTENT"),
        replaced(
            // The header has a larger size.
            sound, std::string("\7\0\0\0\7\0\0\0", 8), std::string("\7\0\0\0\0\0\0\x7f", 8)),
        with("../outside"),
        with("a/../../other/secret"),
        with("/../outside"),
        with("../game/../outside/"),
        with("link/secret"),
        with(R"(..\outside)"),
        with("update-temp-files/new"),
        with("folder/../update-temp-files"),
        with("old/below"),
        with(std::string(5000, 'x')),
    };
    const Files before = files();
    for (const std::string& archive : archives) {
        EXPECT_NE("", unpack(archive)) << "row " << &archive - archives;
        EXPECT_EQ(before, files()) << "row " << &archive - archives;
    }
    EXPECT_FALSE(fs::exists(root / "outside"));
}

TEST_F(Package, ChangesNothingIfOneFolderIsNotWritable)
{
    const Files before = files();
    const fs::path documents = cc::FileUtils::getInstance()->getWritablePath();
    const fs::path data = documents.parent_path().parent_path();
    for (const fs::path& open : {fs::path(root.path()), fs::path(downloads.path()), fs::path(root / "game"), documents,
             data, data.parent_path()})
        fs::permissions(open, fs::perms::all);
    fs::permissions(root / "game/folder", fs::perms(0555));
    downloads.write("package.zip",
        zipped({{"a", "new"}, {"b", "new"}, {"folder/kept", "changed"}, {"old", "changed"}, {"z", "new"}}));
    if (const pid_t game = fork()) {
        int status = 0;
        waitpid(game, &status, 0);
        EXPECT_EQ(0, status);
    } else {
        if (getuid() == 0 && setuid(65534) != 0) _exit(2);   // because root can write into every folder
        const std::string problem = cc::network::unpack(downloads / "package.zip", root / "game");
        _exit(problem.find(root / "game/folder") == problem.npos);
    }
    fs::permissions(root / "game/folder", fs::perms::owner_all);
    EXPECT_EQ(before, files());
}

TEST_F(Package, IsInstalledCompletelyOrNotAtAllIfTheGameIsKilled)
{
    root.write("game/once a file", "as it was");
    root.write("game/once a folder/below", "as it was");
    const Files before = files();
    Files after = before;
    after.erase("game/once a file");
    after.erase("game/once a folder/below");
    std::vector<std::pair<std::string, std::string>> update;
    for (const std::string file : {"old", "folder/kept", "folder/new", "new folder/new"}) {
        update.emplace_back(file, "changed");
        after["game/" + file] = "changed";
    }
    update.emplace_back("once a file/below", "changed");
    after["game/once a file/below"] = "changed";
    update.emplace_back("once a folder", "changed");
    after["game/once a folder"] = "changed";
    after["version"] = "new";
    const auto installed = [&](const fs::path&) { root.write("version", "new"); };
    downloads.write("package.zip", zipped(update));
    bool isDone = false;
    for (int steps = 0; !isDone; ++steps) {
        for (auto& [name, content] : before) root.write(name, content);
        if (const pid_t game = fork()) {
            int status = 0;
            waitpid(game, &status, 0);
            isDone = status == 0;
        } else {
            stepsToLive = steps;
            _exit(!cc::network::unpack(downloads / "package.zip", root / "game", {}, installed).empty());
        }
        EXPECT_EQ("", cc::network::finishUnpacking(installed));   // called at the next start of the game
        fs::remove_all(root / "game/update-temp-files");          // the next update would do that
        EXPECT_TRUE(files() == after || (files() == before && !isDone)) << "killed after " << steps << " steps";
        for (const char* added :
            {"game/folder/new", "game/new folder", "game/once a file", "game/once a folder", "version"})
            fs::remove_all(root / added);
    }
}

TEST_F(Package, IsCompletedInTheCopyOfADataFolder)
{
    const fs::path documents = cc::FileUtils::getInstance()->getWritablePath(), copy = root / "copy";
    fs::create_directory(documents / "updates");
    downloads.write("package.zip", zipped({{"new", ""}}));
    const auto copyAll = [&](const fs::path&) {   // is called before the update is finished
        fs::copy(documents, copy, fs::copy_options::recursive | fs::copy_options::copy_symlinks);
    };
    EXPECT_EQ("", cc::network::unpack(downloads / "package.zip", documents / "updates", {}, copyAll));
    EXPECT_EQ(copy / "updates/update-temp-files", fs::weakly_canonical(copy / "unfinished-update"));
    fs::remove_all(documents / "updates");
}

TEST_F(Package, ForgetsAnUnfinishedUpdateWhoseFolderWasDeleted)
{
    fs::create_directory_symlink(
        root / "deleted/next", cc::FileUtils::getInstance()->getWritablePath() + "unfinished-update");
    EXPECT_EQ("", cc::network::finishUnpacking([](const fs::path&) {}));
    EXPECT_EQ("", unpack(zipped({{"old", "changed"}})));
}
