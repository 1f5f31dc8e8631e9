#include "app/Config.h"
#include "engine/base/Log.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

std::string complaints;

TEST(Config, ReadsValidValuesAndLogsMistakes)
{
    const TemporaryFolder folder;
    cc::setLogSink([](std::string_view line) { complaints += line; });
    auto read = [&](const char* json) {
        complaints.clear();
        folder.write("game/config.json", json);
        return app::readConfig(folder / "game/");
    };

    auto config = read(R"({"width": 300, "height": 200, "orientation": "portrait", "key": "0123456789abcdef",
                           "sign": "SIGNSIGN", "pictureKey": "00000001000000020000000300ffFFff"})");
    EXPECT_EQ("", complaints);
    EXPECT_EQ(200, config.width);
    EXPECT_EQ(300, config.height);
    EXPECT_EQ("game", config.name);
    EXPECT_EQ("game", config.id);
    EXPECT_EQ("game", read(R"({"name": ""})").id);
    EXPECT_EQ("Star Hunt", read(R"({"name": "Star Hunt"})").id);
    EXPECT_EQ("star", read(R"({"name": "Star Hunt", "id": "star"})").id);
    EXPECT_EQ("src/main.lua", config.entry);
    EXPECT_EQ((std::array<std::uint32_t, 4>{1, 2, 3, 0xffffff}), config.pictureKey);

    for (auto& [json, mistake] : std::initializer_list<std::pair<const char*, const char*>>{
             {"{\n\"width\"", "config.json, line 2, column 8: Missing a colon"},
             {R"({"widht": 300})", "there is no key \"widht\""},
             {"[]", "must contain an object"},
             {R"({"width": -1})", "\"width\" must be a number of pixels from 1 to 16384"},
             {R"({"width": "300"})", "\"width\" must be a number of pixels from 1 to 16384"},
             {R"({"entry": 1})", "\"entry\" must be a text"},
             {R"({"orientation": "left"})", "must be \"portrait\" or \"landscape\""},
             {R"({"key": "0123456789abcdef"})", "both a \"key\" and a \"sign\""},
             {R"({"icons": "Icon.png"})", "\"icons\" must be a list"},
             {R"({"crashServer": "file:///etc"})", "\"crashServer\" must begin with http:// or https://"},
             {R"({"pictureKey": "12"})", "\"pictureKey\" must have 32 hexadecimal digits"},
         }) {
        config = read(json);
        EXPECT_NE(complaints.npos, complaints.find(mistake)) << json << complaints;
        EXPECT_EQ(960, config.width);
        EXPECT_FALSE(config.pictureKey);
        EXPECT_EQ("", config.crashServer);
    }

    complaints.clear();
    std::filesystem::create_symlink("config.json", folder / "config.json");   // unreadable, also for root
    app::readConfig(folder.path());
    EXPECT_TRUE(complaints.ends_with("config.json: can't be read\n")) << complaints;
    cc::setLogSink(nullptr);
}

}
