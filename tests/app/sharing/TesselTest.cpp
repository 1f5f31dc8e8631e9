#include "app/sharing/tessel/TLApi.h"
#include "engine/base/Log.h"
#include "engine/image/formats/Formats.h"
#include "tests/app/TestPhone.h"
#include "tests/support/HttpServer.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace app;
using platform::Dictionary;
using platform::lookUp;
using std::string;

namespace {

using platform::Bytes;
string logged;

/// A phone on which every application is installed, but none reacts.
struct QuietPhone : test::Phone, platform::Applications {
    Applications& applications() override { return *this; }
    bool canOpenURL(const string&) const override { return true; }
    bool openURL(const string& url) override { return opened = url, true; }

    string opened;
};

struct Tessel : testing::Test, TLApiDelegate {
    Tessel()
    {
        TLApi::registerApp("tlgame");
        cc::setLogSink([](std::string_view line) { logged = line; });
    }
    ~Tessel() override { cc::setLogSink(nullptr); }

    void onReceiveRequest(const TLBaseReq& request) override { received = request.type; }
    void onReceiveResponse(const TLBaseResp& response) override { received = -response.type; }
    Dictionary record() { return phone.pasteboard().item("pasteBoardDataType").value(); }

    QuietPhone phone;
    TLAPIManager manager{Config(), phone};
    int received = 0;
};

template<class T> std::shared_ptr<TLObject> made(void (*fill)(T&))
{
    auto object = std::make_shared<T>();
    fill(*object);
    return object;
}

string keysOf(const Dictionary& dictionary)
{
    string keys;
    for (auto& [key, value] : dictionary) keys += key + ' ';
    return keys;
}

TEST_F(Tessel, LogsWhyAnObjectIsInvalid)
{
    using Request = SendMessageToTLReq;
    static const string longest(10240, 'x'), tooLong = longest + 'x';
    const std::pair<std::shared_ptr<TLObject>, const char*> cases[]{
        {made<Request>([](auto& o) { o.bText = true; }), "text == nil"},
        {made<Request>([](auto& o) { o.bText = true, o.text = longest.substr(1) + "好"; }), nullptr},
        {made<Request>([](auto& o) { o.bText = true, o.text = longest.substr(1) + "😀"; }), "text;10241 > 10240"},
        {made<Request>([](auto& o) { o.text = "without a message"; }), ""},
        {made<Request>([](auto& o) { o.message.emplace(); }), nullptr},
        {made<Request>([](auto& o) { o.message.emplace().title = string(513, 'x'); }), " title 513 > 512"},
        {made<TLMediaMessage>(
             [](auto& o) { o.description = string(1025, 'x'), o.mediaObject = TLMediaObject::create(5); }),
            "video description 1025 > 1024"},
        {made<TLMediaMessage>([](auto& o) { o.thumbData = Bytes(65537); }), " thumbData 65537 > 65536"},
        {made<TLMediaMessage>([](auto& o) { o.mediaObject = TLMediaObject::create(1); }), "image thumbData == nil"},
        {made<TLMediaMessage>([](auto& o) { o.mediaObject = TLMediaObject::create(4); }), "webpageUrl nil!"},
        {made<TLImageObject>([](auto&) {}), "imageUrl & imageData == nil"},
        {made<TLImageObject>([](auto& o) { o.imageData = Bytes(10485760); }), nullptr},
        {made<TLImageObject>([](auto& o) { o.imageData = Bytes(10485761); }), "imageData 10485761 > 10485760"},
        {made<TLImageObject>([](auto& o) { o.imageUrl = tooLong; }), "imagUrl 10241 > 10240"},
        {made<TLAppExtendObject>([](auto& o) { o.url = tooLong, o.extInfo = "x"; }), nullptr},
        {made<TLAppExtendObject>([](auto& o) { o.extInfo = string(2049, 'x'); }), "fileData == nil!"},
        {made<TLMusicObject>([](auto& o) { o.musicDataUrl = "x"; }), nullptr},
        {made<TLMusicObject>([](auto& o) { o.musicUrl = tooLong; }), "musicLowBandDataUrl == nil!"},
        {made<TLVideoObject>([](auto& o) { o.videoLowBandUrl = tooLong; }), "videoLowBandUrl 10241 > 10240"},
        {made<TLPAAudioObject>([](auto& o) { o.audioDuration = 1; }), nullptr},
        {made<TLPAAudioObject>([](auto& o) { o.audioDuration = 0; }), "paAudio;audioDuration valid!"},
        {made<TLPACardObject>([](auto& o) { o.paID = ""; }), "pACardObject;paID nil!"},
    };
    for (auto& [object, reason] : cases) {
        logged = "\n";
        EXPECT_EQ(!reason, object->isValid()) << logged;
        EXPECT_TRUE(reason && *reason ? logged.ends_with(reason + string("\n")) : logged == "\n") << logged;
    }
}

TEST_F(Tessel, ConvertsMessagesToDictionariesAndBack)
{
    SendMessageToTLReq request;
    request.text = "dropped";
    request.scene = 1;
    auto audio = std::make_unique<TLPAAudioObject>();
    audio->paID = "radio";
    request.message.emplace().mediaObject = std::move(audio);
    request.message->thumbData = Bytes{1, 2};
    ASSERT_TRUE(request.isValid());
    EXPECT_EQ("bText fromAppID message scene toAppID type ", keysOf(request.encodeToNSDict()));

    SendMessageToTLReq copy;
    copy.comment = "overwritten";
    copy.decodeFromNSDict(request.encodeToNSDict());
    EXPECT_EQ(1, copy.scene);
    EXPECT_FALSE(copy.comment);
    EXPECT_EQ((Bytes{1, 2}), copy.message.value().thumbData);
    EXPECT_STREQ("TLMusicObject", copy.message->mediaObject->className());

    copy.decodeFromNSDict({{"text", Bytes()}, {"scene", string("1")}, {"message", true}});
    EXPECT_TRUE(!copy.text && copy.scene == 0 && copy.message);

    SendOAuthToTLResp response;
    response.decodeFromNSDict({{"code", (std::int64_t(1) << 32) + 5}, {"exprieSeonds", std::int64_t(1) << 40}});
    EXPECT_EQ(5, response.code);
    EXPECT_EQ(std::int64_t(1) << 40, response.exprieSeonds);
    EXPECT_EQ("fromAppID toAppID type ", keysOf(ShowMessageFromTLResp().encodeToNSDict()));
    EXPECT_EQ("", keysOf(TLPACardObject().encodeToNSDict()));
}

TEST_F(Tessel, DeliversEachMessageOnce)
{
    for (auto [type, scheme] :
        {std::pair{2, "other"}, {3, "other"}, {4, "tessel"}, {5, "tesselopenapi"}, {6, "other"}}) {
        const auto message = TLMessage::create(type);
        EXPECT_EQ("tesselopenapi", message->toAppID);
        message->toAppID = "other";
        auto* request = dynamic_cast<TLBaseReq*>(message.get());
        EXPECT_TRUE(request ? TLApi::sendReq(*request) : TLApi::sendResp(dynamic_cast<TLBaseResp&>(*message)));
        EXPECT_EQ(scheme + string("://product=tessel"), phone.opened);

        EXPECT_FALSE(TLApi::handleOpenURL("another://product=tessel", *this));
        EXPECT_TRUE(TLApi::handleOpenURL("tlgame://product=tessel", *this));
        EXPECT_EQ(request ? type : -type, received);
        EXPECT_FALSE(TLApi::handleOpenURL("tlgame://product=tessel", *this));
    }

    phone.pasteboard().setItem("pasteBoardDataType", {{"dictInfoData", Dictionary{{"type", std::int64_t(7)}}}});
    EXPECT_FALSE(TLApi::handleOpenURL("tlgame://product=tessel", *this));
    EXPECT_EQ("", keysOf(record()));

    TLApi::registerApp(TLAPIManager::reservedKey);
    SendMessageToTLResp toNobody;
    EXPECT_EQ("tesselopenapi", toNobody.fromAppID);
    EXPECT_FALSE(TLApi::sendResp(toNobody));
}

TEST_F(Tessel, RestoresTheCopiedTextAfterAMessage)
{
    phone.pasteboard().setText("copied");
    SendMessageToTLResp response;
    TLApi::sendResp(response);
    EXPECT_EQ("", phone.pasteboard().text());
    TLApi::handleOpenURL("tlgame://", *this);
    EXPECT_EQ("copied", phone.pasteboard().text());

    SendOAuthToTLReq request;
    TLApi::sendReq(request);
    TLApi::handleOpenURL("tlgame://", *this);
    EXPECT_EQ("dictInfoApp dictInfoTempPasteStr ", keysOf(record()));
}

TEST_F(Tessel, PassesTheNameAndIconOfTheGameToTheCache)
{
    test::Stage stage;
    Config config;
    config.name = "Comet";
    for (auto [name, width, height] :
        {std::tuple{"a.png", 50, 120}, {"b.png", 60, 120}, {"c.png", 70, 180}, {"d@2x.png", 80, 200}}) {
        platform::writeFile(phone.folder / name, cc::writePNG(Bytes(width * height * 3), width, height, false));
        config.icons.push_back(phone.folder / name);
    }
    TLAPIManager game(config, phone);
    game.registerApp("tlcomet");
    SendOAuthToTLReq request;
    ASSERT_TRUE(game.sendReq(request));

    struct : TLAppCacheDelegate {
        bool appInfoCached(const string&) override { return false; }
        bool saveAppInfos(const std::vector<TLShareAppInfo>& all) override { return infos = all, true; }
        bool saveAppInfo(const TLShareAppInfo&) override { return true; }
        std::vector<TLShareAppInfo> infos;
    } cache;
    EXPECT_EQ("Comet", manager.infoFromAppID("tlcomet").value().appName);
    manager.setCacheDelegate(&cache);
    ASSERT_EQ(1u, cache.infos.size());
    EXPECT_EQ(50, cache.infos[0].appIcon.value().width());
    EXPECT_FALSE(manager.infoFromAppID("tlcomet"));
}

struct Feedback : testing::Test {
    Config config() const
    {
        Config config;
        config.name = "A&B";
        config.feedbackServer = server.url("");
        return config;
    }
    /// Sends a report, and returns the number of requests.
    std::size_t report(const TLObject* object, int secondsLater = 61)
    {
        const std::size_t before = server.requests().size();
        logger.send("why? 好\xff", object, "tlgame", false, now += secondsLater);
        logger.waitUntilIdle();
        return server.requests().size() - before;
    }

    string commentStatus = "200 OK", comment = "77", upload = R"({"success": true, "fileId": 12})";
    test::HttpServer server{[this](auto& request, auto& client) {
        if (request.path == "/ft/file.fb?op=up") client.reply("200 OK", upload);
        else client.reply(commentStatus, comment);
    }};
    test::System system;
    SDKExceptionLogger logger{config(), system};
    std::time_t now = 1000;
};

TEST_F(Feedback, SendsACommentAndItsPictureAndLinksThem)
{
    TLMediaMessage message;
    message.title = "T";
    message.thumbData = Bytes{'J', 'P', 'G'};
    ASSERT_EQ(3u, report(&message));

    const auto requests = server.requests();
    EXPECT_EQ("/ft/commentInner.fb?cid", requests[0].path);
    EXPECT_EQ("application/x-www-form-urlencoded", requests[0].header("Content-Type"));
    EXPECT_EQ("feedbackId=16025&productId=29001&userName=TLSDK"
              "&title=IOS SDK \xb7\xd6\xcf\xedLog\xb7\xd6\xcf\xed\xca\xa7\xb0\xdc"
              "2.2&content=OS%3AiOS7.1%0Adevice%3APhone6%2C1%0Aapp%3Atlgame%2CA%26B%2C1.0%0A%20sdkversion%3A2.2"
              "%0A%20operation%3ATLMediaMessage%0A%20data%3A%7Btitle%3AT%2Cdesc%3Anil%7D%0A%20stacktrace%3Anil"
              "%0A%20reason%3Awhy%3F%20%BA%C3%3F&resolution=1136 * 640; Phone/7.1; A%26B/1.0",
        requests[0].body);
    const string boundary = "---------------------------458746hxqlsuhueiekgz5092595";
    EXPECT_EQ("multipart/form-data; boundary=" + boundary, requests[1].header("Content-Type"));
    EXPECT_EQ("\r\n--" + boundary +
                  "\r\nContent-Disposition: form-data; name=\"Filedata\"; filename=\"dddd\"\r\n"
                  "Content-Type: application/octet-stream; charset=UTF-8\r\n\r\nJPG\r\n--" +
                  boundary + "--\r\n",
        requests[1].body);
    EXPECT_EQ("/ft/upCmtAttach.fb", requests[2].path);
    EXPECT_EQ("cid=77&productId=29001&pictureId=12", requests[2].body);
}

TEST_F(Feedback, SendsOneReportPerMinute)
{
    EXPECT_EQ(1u, report(nullptr));
    EXPECT_EQ(0u, report(nullptr, 60));
    EXPECT_EQ(1u, report(nullptr, 1));
}

TEST_F(Feedback, StopsAfterAFailedRequest)
{
    TLImageObject image;
    image.imageData = Bytes(10485760);
    EXPECT_EQ(1u, report(&image));

    image.imageData = Bytes(1);
    for (const string answer :
        {"", "<html>", "[]", R"({"success": false, "fileId": "1"})", R"({"success": true, "fileId": {}})"}) {
        upload = answer;
        EXPECT_EQ(2u, report(&image)) << answer;
    }
    commentStatus = "404 Not Found";
    EXPECT_EQ(1u, report(&image));
    commentStatus = "200 OK", comment = "";
    EXPECT_EQ(1u, report(&image));
}

}
