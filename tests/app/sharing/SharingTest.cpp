#include "app/sharing/Sharing.h"
#include "engine/image/formats/Formats.h"
#include "tests/app/TestPhone.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using test::holds;

namespace {

struct Sharing : testing::Test {
    Sharing()
    {
        phone.runLoop.onOpenURL = [this](auto& url) { sharing.handleOpenURL(url); };
        cc::LuaEngine::getInstance();
        script::open("_G", app::nativeBridge);
        app::Sharing::addNativeMethods();
        holds("folder = '" + phone.folder / "" + R"lua('
            heard = {}
            function onNativeCall(...) heard[#heard + 1] = table.concat({...}, '|') end
            function call(service, method, arguments)
                local ok, result = LuaObjcBridge.callStaticMethod(service .. 'ScriptAPI', method, arguments)
                assert(ok == true and result == nil)
            end
            function callAll(...) call('WX', ...) call('WB', ...) call('TL', ...) end
        )lua");
    }
    /// Whether scripts were notified of exactly these responses since the last check.
    bool heard(const std::string& expected)
    {
        phone.settle();
        return holds("local all = table.concat(heard, ', ') heard = {} assert(all == '" + expected + "', all)");
    }
    void writePicture(int width, int height, std::uint8_t alpha)
    {
        std::vector<std::uint8_t> pixels;
        for (int i = 0; i < width * height; ++i) pixels.insert(pixels.end(), {0, 0, 255, alpha});
        platform::writeFile(phone.folder / "picture.png", cc::writePNG(pixels, width, height, true));
    }
    std::string shared(const std::string& file) { return phone.folder.read("sandbox/" + file); }
    cc::Picture sharedPicture(const std::string& file)
    {
        return cc::loadPicture(phone.folder / ("sandbox/" + file)).value();
    }

    test::Stage stage;
    test::Phone phone;
    app::Config config;
    app::Sharing sharing{config, phone};
};

TEST_F(Sharing, SendsTextToRegisteredServices)
{
    ASSERT_TRUE(holds("callAll('shareText', {text = 'too early'})"));
    EXPECT_TRUE(heard(""));
    ASSERT_TRUE(holds("callAll 'initSDK' callAll('shareText', {text = '你好'})"));
    EXPECT_TRUE(heard("onWXResponse|0|0, onTLResponse|3|0"));
    for (const std::string service : {"chat", "microblog", "tessel"})
        EXPECT_EQ("你好", shared(service + "/0001/text.txt"));
}

TEST_F(Sharing, AcceptsTheSceneAsANumberOrAString)
{
    ASSERT_TRUE(holds("callAll 'initSDK'"));
    int number = 0;
    for (auto [type, scene] : {std::pair{"1", "0"}, {"'1'", "0"}, {"1.5", "0"}, {"0", "1"}, {"2", "1"}, {"nil", "1"},
             {"1e30", "1"}, {"0/0", "1"}}) {
        ASSERT_TRUE(holds(std::string("callAll('shareText', {text = 42, scene_type = ") + type + "})"));
        const std::string folder = "/000" + std::to_string(++number);
        EXPECT_EQ(scene, shared("chat" + folder + "/scene.txt")) << type;
        EXPECT_EQ(scene, shared("tessel" + folder + "/scene.txt")) << type;
        EXPECT_EQ("42", shared("chat" + folder + "/text.txt"));
    }
}

TEST_F(Sharing, ConvertsImagesForEachService)
{
    writePicture(400, 300, 128);
    ASSERT_TRUE(
        holds("callAll 'initSDK' callAll('shareImage', {filename = folder .. 'picture.png', comment = 'look'})"));
    EXPECT_TRUE(heard("onWXResponse|0|0, onTLResponse|3|0"));

    const auto picture = sharedPicture("chat/0001/image.jpg");
    EXPECT_EQ(400, picture.width);
    EXPECT_NEAR(127, picture.pixels.bytes()[0], 6);   // half transparent, on white
    EXPECT_NEAR(255, picture.pixels.bytes()[2], 6);
    EXPECT_EQ("", shared("chat/0001/text.txt"));
    for (const std::string service : {"microblog", "tessel"}) {
        EXPECT_EQ(phone.folder.read("picture.png"), shared(service + "/0001/image.png"));
        EXPECT_EQ("look", shared(service + "/0001/text.txt"));
    }
    EXPECT_EQ(shared("chat/0001/thumbnail.jpg"), shared("tessel/0001/thumbnail.jpg"));
    EXPECT_EQ("", shared("microblog/0001/thumbnail.jpg"));
}

TEST_F(Sharing, ScalesThumbnailsTo200Pixels)
{
    ASSERT_TRUE(holds("callAll 'initSDK'"));
    int number = 0;
    for (auto [width, height, fitWidth, fitHeight] :
        {std::array{400, 300, 200, 150}, {100, 100, 200, 200}, {1, 3000, 1, 200}}) {
        writePicture(width, height, 255);
        ASSERT_TRUE(holds("call('WX', 'shareImage', {filename = folder .. 'picture.png'})"));
        const auto thumbnail = sharedPicture("chat/000" + std::to_string(++number) + "/thumbnail.jpg");
        EXPECT_EQ(std::pair(fitWidth, fitHeight), std::pair(thumbnail.width, thumbnail.height));
    }
}

TEST_F(Sharing, ReportsAnErrorIfNothingWasShared)
{
    phone.folder.write("damaged.png", "\x89PNG\r\n\x1a\n and no more");
    ASSERT_TRUE(holds("callAll 'initSDK'"));
    for (const std::string arguments :
        {"'shareText', {}", "'shareText', {text = print}", "'shareImage', {}", "'shareImage', {filename = folder}",
            "'shareImage', {filename = '/nowhere.png'}", "'shareImage', {filename = folder .. 'damaged.png'}"}) {
        ASSERT_TRUE(holds("callAll(" + arguments + ")"));
        EXPECT_TRUE(heard("onWXResponse|0|-1|there is nothing to share")) << arguments;   // Tessel is not even opened
    }

    phone.folder.write("sandbox.json", R"({"sharing": {"chat": {"code": -2}, "tessel": {"code": 3, "error": "a/b"}}})");
    ASSERT_TRUE(holds("callAll('shareText', {text = 'no'})"));
    EXPECT_TRUE(heard("onWXResponse|0|-2, onTLResponse|3|3|a/b"));
    EXPECT_FALSE(std::filesystem::exists(phone.folder / "sandbox/chat"));
}

TEST_F(Sharing, ReportsEachResultOfTwoSharesInOneFrame)
{
    ASSERT_TRUE(holds("callAll 'initSDK' call('TL', 'shareText', {text = 'a'}) call('TL', 'shareText', {text = 'b'})"));
    EXPECT_TRUE(heard("onTLResponse|3|0, onTLResponse|3|0"));
}

TEST_F(Sharing, PassesURLsToTheServiceOfTheirScheme)
{
    ASSERT_TRUE(holds("callAll 'initSDK'"));
    const struct {
        std::string url;
        bool isHandled;
        const char* heard;
    } cases[]{
        {config.chatAppId + "://request/4", true, "onWXRequest|4"},
        {config.chatAppId + "://response/1/-3/%s failed", true, "onWXResponse|1|-3|%s failed"},
        {config.chatAppId + "://response/99999999999999999999/0", false, ""},
        {config.chatAppId, false, ""},
        {config.tesselAppId + "://product=tessel", false, ""},   // nothing is on the pasteboard
        {"wb" + config.microblogAppKey + "://authorized/token", true, ""},
        {"https://example.org", true, ""},
        {"", true, ""},
    };
    for (auto& [url, isHandled, expected] : cases) {
        EXPECT_EQ(isHandled, sharing.handleOpenURL(url)) << url;
        EXPECT_TRUE(heard(expected)) << url;
    }
}

TEST_F(Sharing, KeepsTheAccessTokenOfTheMicroblog)
{
    app::WBSDKManager microblog("1", "", phone.microblog());
    microblog.initSDK();
    for (auto [path, token] :
        {std::pair{"authorized/a", "a"}, {"sent", "a"}, {"other/x", "a"}, {"sent/b", "b"}, {"authorized", ""}}) {
        microblog.handleOpenURL(std::string("wb1://") + path);
        EXPECT_EQ(token, microblog.getToken()) << path;
    }
}

}
