#include "tests/platform/TemporaryFolder.h"
#include "tests/support/HttpServer.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

namespace {

namespace fs = std::filesystem;

/// Returns the first example in `language` on the page about updates that contains `words`.
std::string findExample(const std::string& language, const std::string& words)
{
    const std::string page{std::istreambuf_iterator<char>(std::ifstream("../docs/network.md").rdbuf()), {}};
    const std::size_t start = page.rfind("```" + language, page.find(words));
    const std::size_t code = page.find('\n', start) + 1;
    return page.substr(code, page.find("```", code) - code);
}

/// A project with the files that docs/network.md describes, and a server for the updates. Each start of the game prints
/// a line, adds a star to the saves, and ends the game.
struct UpdatesTest : testing::Test {
    UpdatesTest()
    {
        std::string script = findExample("sh", "upload()");
        for (const auto& [line, own] : {
                 std::pair("rsync --mkpath", "install -D"), {"me@.*:", ""}, {"sleep .*", "sleep 0.1"},
                 {"%S", "%S%N"},   // the test publishes several packages in one second
             })
            script = std::regex_replace(script, std::regex(line), own);
        const std::string main = findExample("lua", "AssetsManager:new") +
                                 "function __G__TRACKBACK__(message) print(message:match ': ([%a ]+)$') os.exit() end";
        const std::regex address("https://games.example.org");
        project.write("publish", std::regex_replace(script, address, server.url("")));
        project.write("stars/src/main.lua", std::regex_replace(main, address, server.url("")));
        project.write("stars/config.json", R"({"name": "Stars", "version": "next"})");

        const fs::path client = fs::read_symlink("/proc/self/exe").parent_path() / "client";
        project.write("run", "#!/bin/sh\nexec '" + client.string() + "' --offscreen \"$@\" >>seen");
        fs::permissions(project / "run", fs::perms::owner_all);
    }

    void writeGame(const std::string& greeting, const std::string& check = {})
    {
        project.write("stars/res/greeting.txt", greeting);
        project.write("stars/src/game.lua", R"lua(
            local settings = cc.UserDefault:getInstance()
            local stars = settings:getIntegerForKey 'stars'
            )lua" + check + R"lua(
            settings:setIntegerForKey('stars', stars + 1)
            print(cc.FileUtils:getInstance():getStringFromFile 'greeting.txt' .. ' ' .. stars)
            os.exit()
        )lua");
    }

    /// Returns the lines that the game has printed.
    std::string run(const std::string& command)
    {
        fs::remove(project / "seen");
        std::system(("cd '" + project.path() + "' && { " + command + "; } >>log 2>&1").c_str());
        return project.read("seen");
    }
    std::string publish(const std::string& arguments, const std::string& answer = "y")
    {
        return run("echo " + answer + " | sh publish " + arguments);
    }

    void serve(const test::HttpServer::Request& request, test::HttpServer::Client& client)
    {
        const std::string file = "www" + request.path;
        if (!fs::exists(project / file)) return client.reply("404 Not Found");
        const bool isOld = request.path == "/stars/1/game.zip" && oldReplies > 0;
        if (isOld) {
            --oldReplies;
            EXPECT_EQ(oldVersion, project.read("www/stars/1/version"));
        }
        client.reply("200 OK", isOld ? oldPackage : project.read(file));
    }

    const TemporaryFolder project;
    std::string oldPackage, oldVersion;
    int oldReplies = 0;   // number of requests that still get the old package
    test::HttpServer server{std::bind_front(&UpdatesTest::serve, this)};
};

TEST_F(UpdatesTest, ArePublishedAfterASuccessfulTest)
{
    writeGame("one");
    EXPECT_EQ("one 0\none 0\n", publish("1")) << project.read("log");   // as a new and as an old player

    writeGame("two", "assert(stars == 0, 'no old saves')");
    EXPECT_EQ("two 0\nno old saves\n", publish("1", "n"));
    EXPECT_FALSE(fs::exists(project / "www/stars/1"));

    writeGame("two", "os.remove 'www/stars/test/1/version'");   // so the old player doesn't get the package
    EXPECT_TRUE(publish("1").ends_with("\none 1\n"));
    EXPECT_FALSE(fs::exists(project / "www/stars/1"));

    writeGame("three");
    EXPECT_EQ("three 0\nthree 1\n", publish("1"));
    EXPECT_EQ("three 0\n", run("./run --data player stars-1"));

    oldPackage = project.read("www/stars/1/game.zip");
    oldVersion = project.read("www/stars/1/version");
    oldReplies = 3;
    EXPECT_EQ("one 0\none 2\n", publish("1 $(ls updates/*.zip | head -n 1)"));
    EXPECT_EQ(0, oldReplies);
    EXPECT_EQ("one 1\n", run("./run --data player stars-1"));
}

TEST_F(UpdatesTest, AreSeparateForEachGame)
{
    writeGame("stars");
    EXPECT_EQ("stars 0\nstars 0\n", publish("1")) << project.read("log");
    run("cp -r stars cards; printf cards >cards/res/greeting.txt; sed -i s/stars/cards/ cards/src/main.lua");
    EXPECT_EQ("cards 0\ncards 0\n", run("sed -i s/stars/cards/ publish; echo y | sh publish 1"));
    EXPECT_EQ("stars 0\nstars 1\n", run("sed -i s/cards/stars/ publish; echo y | sh publish 1"));
    EXPECT_TRUE(run("./run --data player cards-1").ends_with("cards 0\n"));
}

TEST_F(UpdatesTest, AreNotPublishedAfterAnError)
{
    writeGame("one");
    const auto damage = [](const std::string& change, const std::string& file) {
        return "sed -i '" + change + "' 'stars/" + file + "' && sh publish 1";
    };
    for (const auto& [command, message] : {
             std::pair<std::string, const char*>("sh publish 1 updates/missing.zip", "missing.zip"),
             {"flock updates/lock sh publish 1", "already running"},
             {"touch www && sh publish 1", "www"},
             {"rm www && " + damage("s/next/1.0/", "config.json"), "No update was installed"},
             {damage("s/stars/cards/", "src/main.lua"), "main.lua has another address"},
             {damage("s/name/title/", "config.json"), "config.json has no \"name\""},
         }) {
        fs::remove(project / "log");
        run("echo y | (" + command + ")");
        EXPECT_NE(std::string::npos, project.read("log").find(message)) << command << project.read("log");
        EXPECT_FALSE(fs::exists(project / "stars-1") || fs::exists(project / "www/stars/1")) << command;
    }
}

}
