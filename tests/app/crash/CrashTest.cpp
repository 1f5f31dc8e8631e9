#include "app/Digests.h"
#include "app/crash/IOSCrashHandler.h"
#include "app/crash/WreckWatchModule.h"
#include "platform/linux/LinuxSystem.h"
#include "script/host/NativeModules.h"
#include "tests/app/TestPhone.h"
#include "tests/support/HttpServer.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <atomic>
#include <csignal>

#include <sys/resource.h>

using namespace app;
using std::string;
using namespace std::chrono_literals;
using test::contains;
using test::holds;

namespace {

struct Launches : testing::Test {
    /// Ends the previous run, starts a new client, and waits until it has sent the saved reports.
    void launchWith(const string& server)
    {
        client.reset();
        client.emplace(system, documents / "", "2.0", server);
        client->setCrashCallBack(
            [this](auto& report) { report.setFile(client->getCrashIdentity() + ".stack", "more"); });
        client->startCrashHandler();
        client->getNetworkUtils().getPostQueue().waitUntilIdle();
    }
    /// The names of all documents, in order.
    string files() const
    {
        std::set<string> names;
        for (auto& file : std::filesystem::directory_iterator(documents.path())) names.insert(file.path().filename());
        string text;
        for (auto& name : names) text += (text.empty() ? "" : " ") + name;
        return text;
    }

    const TemporaryFolder documents;
    test::System system;
    std::optional<IOSCrashHandler> client;
};

struct Reports : Launches {
    void launch() { launchWith(server.url("")); }
    void run(const string& code)
    {
        cc::LuaEngine::getInstance();
        init_wreck_watch();
        EXPECT_TRUE(holds("local watch = _wreckwatch " + code));
        client->getNetworkUtils().getPostQueue().waitUntilIdle();
    }
    string lastUpload() const { return server.requests().empty() ? "" : server.requests().back().body; }
    string lastParam(const string& key) const
    {
        const string body = lastUpload(), head = "name=\"" + key + "\"\r\n\r\n";
        if (!contains(body, head)) return "none";
        const std::size_t begin = body.find(head) + head.size();
        return body.substr(begin, body.find("\r\n--", begin) - begin);
    }

    std::atomic<const char*> status = "200 OK";   // null: the server never replies
    test::HttpServer server{
        [this](auto&, auto& client) { status ? client.reply(status.load()) : client.waitUntilGone(); }};
};

TEST_F(Reports, AreSentAsAMultipartForm)
{
    launch();
    MyPostEntity report{
        .params = {{"identify", "x"}}, .userDesc = {{"a", "1"}}, .basicInfo = {{"b", "2"}, {"c", "3"}}, .files = {}};
    report.setFile("x.one", string("1\0", 2));
    report.setFile("x.two", "2", "image/png");
    string told;
    client->getNetworkUtils().post(report, [&](bool isAccepted, const string& configFile, auto& sent) {
        told = (isAccepted ? "accepted " : "refused ") + configFile + ' ' + sent.identity();
    });
    client->getNetworkUtils().getPostQueue().waitUntilIdle();

    const auto request = server.requests().at(0);
    const string boundary = "---------------------FPEZDYJOIOANWNYRZG";
    const string part = "--" + boundary + "\r\nContent-Disposition: form-data; name=";
    EXPECT_EQ("POST /upload", request.method + ' ' + request.path);
    EXPECT_EQ("multipart/form-data; boundary=" + boundary, request.header("Content-Type"));
    EXPECT_EQ(part + "\"basicinfo\"\r\n\r\nb:2,c:3,\r\n" + part + "\"identify\"\r\n\r\nx\r\n" + part +
                  "\"userdesc\"\r\n\r\na : 1\n\r\n" + part +
                  "\"file1\"; filename=\"x.one\"\r\nContent-Type:text/plain\r\n\r\n1" + '\0' + "\r\n" + part +
                  "\"file2\"; filename=\"x.two\"\r\nContent-Type:image/png\r\n\r\n2\r\n--" + boundary + "--\r\n",
        request.body);
    EXPECT_EQ("accepted x.cfg x", told);
    EXPECT_EQ("", files());
}

TEST_F(Reports, OfScriptErrorsContainTheUserAndAreSentOnce)
{
    launch();
    run("watch.set_user_uid(42) watch:set_user_name 'Ann' watch.set_server_info {} watch.set_server_info()");
    run("assert(watch:post_script_error('id', 'it broke') == true)");
    for (auto [key, value] :
        {std::pair{"uid", "42"}, {"username", "Ann"}, {"server_name", "none"}, {"userdesc", "none"}, {"os_type", "IOS"},
            {"client_v", "2.0(unknown)"}, {"error_type", "SCRIPT_ERROR"}, {"identify", "id"}})
        EXPECT_EQ(value, lastParam(key)) << key;
    for (const char* part :
        {"\"id.di\"", "\"id.script\"", "it broke", "\navl_size=0.50GB\n", "\nbattery_level=0.500000\n",
            "\nbattery_state=UIDeviceBatteryStateCharging\n", "\nori=UIDeviceOrientationLandscapeLeft\n", "\ntime=2"})
        EXPECT_TRUE(contains(lastUpload(), part)) << part;

    run("watch.post_script_error('id', 'again') assert(not watch.post_script_error 'id' and not "
        "watch.post_other_error(nil, ''))");
    EXPECT_EQ(1u, server.requests().size());
    run("watch.post_other_error('id', 'one') watch.post_other_error('id', 'two')");
    EXPECT_EQ(3u, server.requests().size());
    client->setEngineVersion("2.1");
    run("watch.post_other_error('id', 'after an update')");
    EXPECT_EQ("2.1(unknown)", lastParam("client_v"));
    EXPECT_EQ("OTHER", lastParam("error_type"));
    EXPECT_FALSE(contains(lastUpload(), ".di"));
    EXPECT_EQ("", files());
}

TEST_F(Reports, AreSentAgainAtTheNextLaunchAfterAFailure)
{
    status = "201 Created";
    launch();
    run("watch.post_script_error('id', 'it broke')");
    const string first = lastUpload();
    launch();
    EXPECT_EQ(2u, server.requests().size());

    status = "200 OK";
    launchWith("");
    system.connection = {};
    launch();
    EXPECT_EQ(2u, server.requests().size());
    EXPECT_EQ("id.cfg id.di id.script", files());

    system.connection.route = test::System::Network::Route::cellular;
    launch();
    EXPECT_EQ(first, lastUpload());
    EXPECT_EQ("", files());
}

TEST_F(Reports, DoNotOverwriteOtherFiles)
{
    documents.write("hero.other", "a saved game");
    launchWith("");
    run("watch.post_other_error('hero', 'boom') watch.post_other_error('villain', 'bang')");
    for (int time = 0; time < 2; ++time)
        run("watch.post_script_error('a', 'first') watch.post_other_error('a', 'second')");
    EXPECT_EQ(
        "a.2.cfg a.2.other a.cfg a.di a.script hero.2.cfg hero.2.other hero.other villain.cfg villain.other", files());
    documents.write("villain.other", "another game");
    std::filesystem::last_write_time(documents / "villain.other", std::filesystem::file_time_type::clock::now() + 1s);

    launch();
    string sent;
    for (auto& request : server.requests()) sent += request.body;
    EXPECT_EQ(4u, server.requests().size());
    for (const char* text : {"boom", "first", "second"}) EXPECT_TRUE(contains(sent, text)) << text;
    EXPECT_FALSE(contains(sent, "game"));
    EXPECT_EQ("hero.other villain.other", files());
}

TEST_F(Reports, AreLimitedInNumber)
{
    launchWith("");
    run("for i = 1, 2000 do watch.post_script_error('at ' .. i, 'it broke') end");
    const auto count = [&] {
        std::filesystem::directory_iterator all(documents.path());
        return std::distance(begin(all), end(all));
    };
    EXPECT_EQ(3 * 300, count());
    run("watch.post_script_error('at 1', 'again') watch.post_other_error('another', 'it broke')");
    EXPECT_EQ(3 * 300, count());
}

TEST_F(Reports, AreNotQueuedForASilentServer)
{
    test::HttpServer silent([](auto&, auto&) {});
    launchWith("");
    run("for id = 1, 3 do watch.post_other_error(id, '') end");
    launchWith(silent.url(""));
    EXPECT_EQ(1u, silent.requests().size());

    status = nullptr;
    launchWith(silent.url(""));
    for (int frame = 0; frame < 9; ++frame) wreckwatch_post_script_error("in every frame", "");
    EXPECT_GE(2u, client->getNetworkUtils().getPostQueue().size());
}

TEST_F(Reports, AreKeptIfTheGameEndsDuringTheUpload)
{
    status = nullptr;
    launch();
    wreckwatch_post_other_error("a", "on its way");
    wreckwatch_post_other_error("b", "waiting");
    server.waitForRequests(1);
    client.reset();
    EXPECT_EQ("a.cfg a.other b.cfg b.other", files());
}

TEST_F(Reports, HaveSafeFileNamesForAnyIdentity)
{
    documents.write("settings.cfg", "volume = 1");
    launchWith("");
    run(R"lua(for _, id in ipairs {'../up', 'src/a.lua:1: "x"\r\n', '', ('long'):rep(100), 'settings'} do
        watch.post_other_error(id, 'text of ' .. id)
    end)lua");
    EXPECT_TRUE(contains(files(), "..%2Fup.cfg ..%2Fup.other"));
    launch();
    ASSERT_EQ(5u, server.requests().size());
    for (auto& request : server.requests()) EXPECT_TRUE(contains(request.body, "text of "));
    EXPECT_EQ("settings.cfg", files());
    EXPECT_EQ("volume = 1", documents.read("settings.cfg"));
}

TEST_F(Reports, IgnoreForeignFilesAndPaths)
{
    const TemporaryFolder outside;
    outside.write("secret", "secret");
    const string secret = "../" + std::filesystem::path(outside.path()).filename().string() + "/secret";
    const string report =
        R"([{"ParamDictionary": {"identify": "x", "number": 1}, "UserdescDictionary": [], "FileArray": [1, {},
        {"Name": "gone", "UploadType": ""}, {"Name": "resource", "UploadType": ""}, {"Name": ")" +
        secret + R"(", "UploadType": ""}]}])";
    documents.write("x.cfg", report);
    documents.write("resource/downloaded.cfg", report);
    int number = 0;
    for (const string& text : std::vector<string>{"", "[]", "[1]", "{}", R"([{"volume": 1}])", string(100000, '[')})
        documents.write(std::to_string(number++) + ".cfg", text);

    launch();
    EXPECT_EQ(1u, server.requests().size());
    EXPECT_EQ("2.0(unknown)", lastParam("client_v"));
    EXPECT_FALSE(contains(lastUpload(), "file1"));
    EXPECT_EQ("0.cfg 1.cfg 2.cfg 3.cfg 4.cfg 5.cfg resource", files());
    EXPECT_EQ("secret", outside.read("secret"));
}

TEST(DeviceInfo, ReturnsTheTypeOfTheNetwork)
{
    using enum test::System::Network::Route;
    const string radio = "CTRadioAccessTechnology";
    test::System system;
    for (auto& [network, type] : std::initializer_list<std::pair<test::System::Network, string>>{
             {{none}, "NotReachable"}, {{wifi}, "WIFI"}, {{cellular}, "radio"}, {{cellular, radio + "WCDMA"}, "2G"},
             {{cellular, radio + "LTE"}, "3G"}, {{cellular, radio + "NR"}, "radio"}}) {
        system.connection = network;
        Entries infos = DeviceInfo(system).getDeviceInfos();
        EXPECT_EQ(type, infos["net_type"]);
        EXPECT_EQ(network.radio, infos["net_pto"]);
    }
}

TEST(DeviceInfo, ReadsTheBatteryMemoryAndScreen)
{
    test::Stage stage;
    const TemporaryFolder supplies;
    platform::LinuxSystem system(*platform::Platform::getInstance(), supplies.path());
    supplies.write("mains/type", "Mains\n");
    supplies.write("mouse/type", "Battery\n");
    supplies.write("mouse/scope", "Device\n");
    supplies.write("mouse/capacity", "99\n");
    EXPECT_EQ("-1.000000", DeviceInfo(system).getDeviceInfos().at("battery_level"));

    supplies.write("own/type", "Battery\n");
    supplies.write("own/status", "Discharging\n");
    supplies.write("own/capacity", "25\n");
    const Entries infos = DeviceInfo(system).getDeviceInfos();
    EXPECT_EQ("0.250000", infos.at("battery_level"));
    EXPECT_EQ("UIDeviceBatteryStateUnplugged", infos.at("battery_state"));
    for (const char* key : {"app_mem", "total_mem", "total_size", "screen_width"})
        EXPECT_GT(std::stod(infos.at(key)), 0) << key;
}

int* volatile nowhere = reinterpret_cast<int*>(16);
volatile bool forEver = true;

[[gnu::noinline]] void writeToNowhere() { *nowhere = 1; }
[[gnu::noinline]] void giveUp() { std::abort(); }
[[gnu::noinline]] void throwUncaught()
{
    std::thread([] { throw std::out_of_range("no such level"); }).join();
}
[[gnu::noinline]] void crashInAThread() { std::thread(writeToNowhere).join(); }
[[gnu::noinline]] void writeToNowhereInAScript()
{
    cc::LuaEngine::getInstance();
    holds(R"lua(
        local ffi, places = require 'ffi', {}
        local number = ffi.new 'int[1]'   -- pointers don't keep the array alive
        for i = 1, 200 do places[i] = number + 0 end
        places[200] = ffi.cast('int*', 16)
        for i = 1, 200 do places[i][0] = 1 end
    )lua");
}
[[gnu::noinline]] void recurse()
{
    if (forEver) recurse();
    forEver = true;
}

/// The name ends in DeathTest, so that GoogleTest runs these tests first. They fork, which isn't safe in a process with
/// threads, such as those of a test server.
struct CrashDeathTest : Launches {
    /// Runs the client until it crashes. Call it only in a child process.
    void playUntil(void (*crash)())
    {
        const rlimit noCore{}, smallStack{1 << 20, 1 << 20};
        setrlimit(RLIMIT_CORE, &noCore);
        setrlimit(RLIMIT_STACK, &smallStack);
        launchWith("");
        wreckwatch_set_server_info("Europe");
        crash();
    }
};

TEST_F(CrashDeathTest, SendsCrashesAtTheNextLaunch)
{
    const struct {
        void (*crash)();
        const char *type, *cause, *place;
    } cases[]{
        {writeToNowhere, "IOS_NATIVE_ERROR", "SIGSEGV\nException Codes: SEGV_MAPERR at 0x10\n", "writeToNowhere()\n1 "},
        {writeToNowhereInAScript, "IOS_NATIVE_ERROR", "SIGSEGV", "compiled from a script"},
        {crashInAThread, "IOS_NATIVE_ERROR", "SIGSEGV", "writeToNowhere()\n1 "},
        {recurse, "IOS_NATIVE_ERROR", "SIGSEGV", "recurse()\n127 "},
        {giveUp, "IOS_NATIVE_ERROR", "SIGABRT", "giveUp()"},
        {throwUncaught, "IOS_OBJC_EXCEPTION", "'std::out_of_range', reason: 'no such level'", "throwUncaught()"},
    };
    std::set<string> identities;
    for (auto [crash, type, cause, place] : cases) {
        for (int time = 0; time < 2; ++time) {
            EXPECT_DEATH(playUntil(crash), "");
            launchWith("");
            const string uuid = client->getCrashIdentity();
            auto report = client->getFileUtils().getEntity(uuid + ".cfg").value();
            client.reset();

            identities.insert(report.identity());
            EXPECT_EQ(type, report.params["error_type"]);
            EXPECT_EQ("Europe", report.params["server_name"]);
            const string text = report.files[uuid + ".crash"].data;
            EXPECT_TRUE(contains(text, cause) && contains(text, place)) << text;
            EXPECT_TRUE(contains(report.files[uuid + ".di"].data, "\nmodel=Phone\n"));
            EXPECT_EQ("more", report.files[uuid + ".stack"].data);
            EXPECT_FALSE(contains(files(), "pending"));
        }
    }
    EXPECT_EQ(std::size(cases), identities.size());   // two crashes of the same kind have the same identity

    test::HttpServer server([](auto&, auto& client) { client.reply("200 OK"); });
    launchWith(server.url(""));
    EXPECT_EQ(2 * std::size(cases), server.requests().size());
    EXPECT_EQ("", files());
}

TEST_F(CrashDeathTest, OmitsFunctionNamesIfReadingThemFailed)
{
    EXPECT_DEATH(playUntil(giveUp), "");
    std::filesystem::rename(documents / "pending-crash", documents / "pending-crash.opened");
    launchWith("");
    const string text = documents.read(client->getCrashIdentity() + ".crash");
    EXPECT_TRUE(contains(text, "SIGABRT") && !contains(text, "giveUp()")) << text;
    EXPECT_FALSE(contains(files(), "pending"));
}

TEST_F(CrashDeathTest, EndsTheProcessWithTheOriginalSignal)
{
    EXPECT_EXIT(playUntil([] { raise(SIGTRAP); }), testing::KilledBySignal(SIGTRAP), "");
}

TEST_F(CrashDeathTest, ReadsIncompleteCrashFiles)
{
    EXPECT_DEATH(playUntil(giveUp), "");
    const string whole = documents.read("pending-crash");
    const std::size_t stack = whole.find(string("\0module\0", 8)) + 1;
    for (std::size_t size = 0; size <= whole.size(); ++size)
        ASSERT_EQ(size >= stack, platform::CrashReport::parse(whole.substr(0, size)).has_value()) << size;

    string foreign = whole;
    foreign.replace(foreign.find("uuid") + 5, 3, "../");
    for (const string& damaged : {string(), whole.substr(0, 100), foreign}) {
        documents.write("pending-crash", damaged);
        launchWith("");
        EXPECT_EQ("", files());
    }
}

TEST(CrashIdentity, IsADigestOfCauseAndStack)
{
    EXPECT_EQ("900150983cd24fb0d6963f7d28e17f72", md5("abc"));
    platform::CrashReport crash;
    crash.signalName = "SIGABRT";
    crash.signalCode = "#0";
    EXPECT_EQ(md5("UnknownUnknownUnknownSIGABRT#0Unknown"), IOSCrashHandler::getCrashMD5(crash));
    crash.exception = {"name", "reason"};
    crash.process = "game";
    crash.frames = {{"", 1, "abort"}, {"", 2}};
    EXPECT_EQ(md5("namereasongameSIGABRT#0abortnil"), IOSCrashHandler::getCrashMD5(crash));
}

}
