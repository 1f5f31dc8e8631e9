#include "engine/network/AssetsManager.h"
#include "engine/file/FileUtils.h"
#include "engine/file/UserDefault.h"
#include "tests/network/Network.h"
#include "tests/support/Zip.h"

#include <atomic>
#include <map>

namespace test {

using cc::extension::AssetsManager;

class Updater : public Network {
protected:
    // The installed version is saved for the URL, and the server of an earlier test may have had the same port.
    Updater() { make()->deleteVersion(); }
    ~Updater() override { cc::FileUtils::getInstance()->setSearchPaths({}); }

    AssetsManager* make(const std::string& package = "/game.zip")
    {
        return AssetsManager::create(
            server.url(package), server.url("/version"), data / "update",
            [this](int error) { outcome = "error " + std::to_string(error); },
            [this](int percent) { progress.push_back(percent); }, [this] { outcome = "success"; });
    }
    std::string update(AssetsManager* updater)
    {
        outcome.clear();
        updater->update();
        updater->update();   // does nothing during the first update
        EXPECT_EQ("", outcome);
        stepUntil([&] { return !outcome.empty(); });
        return outcome;
    }
    void publish(const std::string& path, const std::string& content)
    {
        std::lock_guard lock(mutex);
        site[path] = content;
    }
    std::string seenByTheGame() { return cc::FileUtils::getInstance()->getStringFromFile("src/level.lua"); }

    std::mutex mutex;
    std::map<std::string, std::string> site;
    std::atomic<const char*> silentPath = "";   // here, the server sends only half of the file
    HttpServer server{[this](auto& request, auto& client) {
        std::unique_lock lock(mutex);
        const bool isFound = site.contains(request.path);
        const std::string content = isFound ? site[request.path] : "Sorry";
        lock.unlock();
        if (request.path != silentPath.load()) return client.reply(isFound ? "200 OK" : "404 Not Found", content);
        client.write("HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(2 * content.size()) + "\r\n\r\n" + content);
        client.waitUntilGone();
    }};
    TemporaryFolder data;
    std::string outcome;
    std::vector<int> progress;
};

TEST_F(Updater, InstallsEachNewVersionOnce)
{
    for (const std::string version : {"1", "2"}) {
        publish("/version", version);
        publish("/game.zip", zipped({{"src/level.lua", "level " + version}, {"ballast", std::string(500'000, 'x')}}));
        progress.clear();
        ASSERT_EQ("success", update(make()));   // the updater exists until the end of the update
        EXPECT_EQ("level " + version, seenByTheGame());
        EXPECT_EQ(version, make()->getVersion());
        EXPECT_EQ(progress.end(), std::ranges::adjacent_find(progress, std::greater_equal()));
        EXPECT_EQ(100, progress.back());
        EXPECT_FALSE(std::filesystem::exists(data / "update/update-temp-package.zip"));
    }
    EXPECT_EQ(4u, server.requests().size());
    EXPECT_EQ(1, std::ranges::count(cc::FileUtils::getInstance()->getSearchPaths(), data / "update/"));

    auto* files = cc::FileUtils::getInstance();
    files->setSearchPaths({});   // the state at the next start of the game
    EXPECT_EQ("error 2", update(make()));
    EXPECT_EQ("level 2", seenByTheGame());
    files->setSearchPaths({});
    EXPECT_FALSE(make()->checkUpdate());   // also shows the installed files, because some games only check
    EXPECT_EQ("level 2", seenByTheGame());
    stage.step();   // delivers the result of the check, or the next update would get it
    files->setSearchPaths({});
    publish("/version", std::string(1 << 20, 'x'));   // too long for a version
    EXPECT_EQ("error 1", update(make()));
    EXPECT_EQ("level 2", seenByTheGame());

    // The player has installed a newer game over the updated one, and is then offline or doesn't install the update.
    const std::string hash = std::to_string(std::hash<std::string>()(server.url("/game.zip")));
    cc::UserDefault::getInstance()->setStringForKey("updated-game" + hash, "an older one");
    files->setSearchPaths({});
    EXPECT_EQ("error 1", update(make()));
    publish("/version", "3");
    EXPECT_TRUE(make()->checkUpdate());
    EXPECT_EQ("", seenByTheGame());

    // The player has installed the same game again. Once the server has confirmed the update, it is also used offline.
    publish("/version", "2");
    EXPECT_EQ("error 2", update(make()));
    files->setSearchPaths({});
    publish("/version", std::string(1 << 20, 'x'));
    EXPECT_EQ("error 1", update(make()));
    EXPECT_EQ("level 2", seenByTheGame());
}

TEST_F(Updater, RecognisesTheVersionThatAnOlderClientInstalled)
{
    const std::string key = "current-version-code" + std::to_string(std::hash<std::string>()(server.url("/game.zip")));
    cc::UserDefault::destroyInstance();   // the next instance reads the old file
    std::ofstream(cc::UserDefault::getXMLFilePath()) << "<r><" + key + ">2</" + key + "></r>";
    data.write("update/src/level.lua", "level 2");
    publish("/version", "2");
    EXPECT_EQ("error 2", update(make()));
    EXPECT_EQ("level 2", seenByTheGame());
}

TEST_F(Updater, InstallsAgainOnlyIfTheWholeFolderIsMissing)
{
    // Only the settings were copied to a new machine. There, one update failed, and another was interrupted.
    const std::string hash = std::to_string(std::hash<std::string>()(server.url("/game.zip")));
    cc::UserDefault::getInstance()->setStringForKey("current-version-code" + hash, "2");
    publish("/version", "2");
    EXPECT_EQ("error 1", update(make()));
    EXPECT_EQ("error 1", update(make()));
    data.write("update/update-temp-package.zip", "half");
    EXPECT_EQ("", make()->getVersion());
    publish("/game.zip", zipped({{"src/level.lua", "level 2"}}));
    EXPECT_EQ("success", update(make()));
    EXPECT_EQ("level 2", seenByTheGame());

    std::filesystem::remove_all(data / "update/src");
    EXPECT_EQ("error 2", update(make()));
}

TEST_F(Updater, ReportsErrorsAndRecovers)
{
    const cc::RefPtr updater = make();
    EXPECT_EQ("error 1", update(updater));   // an error page isn't a version
    publish("/version", "1");
    EXPECT_EQ("error 1", update(updater));   // an error page isn't a package
    publish("/game.zip", "damaged");
    EXPECT_EQ("error 3", update(updater));
    publish("/game.zip", zipped({{"src/level.lua", "mended"}}));
    for (const char* path : {"", "relative", "/dev/null/below"}) {
        updater->setStoragePath(path);
        EXPECT_EQ("error 0", update(updater));
    }
    EXPECT_EQ("", updater->getVersion());
    EXPECT_TRUE(std::filesystem::is_empty(data / "update"));
    updater->setStoragePath(data / "update");
    EXPECT_EQ("success", update(updater));
}

TEST_F(Updater, InstallsAPackageThatWasDownloadedInAnEarlierRun)
{
    data.write("game/src/level.lua", "shipped");
    cc::FileUtils::getInstance()->setSearchPaths({data / "game"});
    publish("/version", "7");
    publish("/game.zip", zipped({{"src/level.lua", "from the server"}}));
    const std::string hash = std::to_string(std::hash<std::string>()(server.url("/game.zip")));
    for (const auto& [downloaded, level] : {std::pair("7", "downloaded"), {"6", "from the server"}}) {
        make()->deleteVersion();
        data.write("update/update-temp-package.zip", zipped({{"src/level.lua", "downloaded"}}));
        cc::UserDefault::getInstance()->setStringForKey("downloaded-version-code" + hash, downloaded);
        EXPECT_EQ("success", update(make()));
        EXPECT_EQ(level, seenByTheGame());
        EXPECT_EQ("7", cc::UserDefault::getInstance()->getStringForKey("current-version-code" + hash));
        EXPECT_EQ("", cc::UserDefault::getInstance()->getStringForKey("downloaded-version-code" + hash));
    }
}

TEST_F(Updater, IgnoresItsFilesAfterDeleteVersion)
{
    publish("/version", "1");
    publish("/game.zip", zipped({{"src/level.lua", "damaged by the game"}}));
    EXPECT_EQ("success", update(make()));
    make()->deleteVersion();
    cc::FileUtils::getInstance()->setSearchPaths({});   // the state at the next start of the game
    publish("/version", std::string(1 << 20, 'x'));     // as without a network, no version is found
    EXPECT_EQ("error 1", update(make()));
    EXPECT_EQ("", seenByTheGame());
}

TEST_F(Updater, DoesNotBlockTheGameWhileItUpdates)
{
    publish("/version", std::string(1 << 20, 'x'));
    EXPECT_EQ("error 1", update(make()));

    outcome.clear();
    publish("/version", "1");
    silentPath = "/version";
    make()->update();
    server.waitForRequests(2);
    for (int i = 0; i < 3; ++i) stage.step();
    EXPECT_EQ("", outcome);
    stage.director()->end();
    stage.step();
}

TEST_F(Updater, DoesNotInstallTheArchiveOfAnotherPackage)
{
    publish("/version", "7");
    data.write("update/update-temp-package.zip", zipped({{"src/level.lua", "downloaded"}}));
    const std::string hash = std::to_string(std::hash<std::string>()(server.url("/game.zip")));
    cc::UserDefault::getInstance()->setStringForKey("downloaded-version-code" + hash, "7");
    publish("/other.zip", zipped({{"src/level.lua", "other"}}));
    silentPath = "/other.zip";
    make("/other.zip")->update();
    EXPECT_TRUE(stepUntil([&] { return !progress.empty(); }));
    stage.director()->end();
    stage.step();

    const Stage next(1, 1);
    publish("/game.zip", zipped({{"src/level.lua", "mine"}}));
    EXPECT_EQ("success", update(make()));
    EXPECT_EQ("mine", seenByTheGame());
}

}
