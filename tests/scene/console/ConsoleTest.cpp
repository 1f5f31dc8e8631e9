#include "engine/scene/console/Console.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/event/IMEDispatcher.h"
#include "engine/scene/event/Touch.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>

using namespace cc;
using namespace std::string_literals;

namespace {

const std::string prompt = "> \0"s;

struct Client {
    explicit Client(int port) : socket(::socket(AF_INET, SOCK_STREAM, 0))
    {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(port);
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        EXPECT_EQ(connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    }
    Client(const Client&) = delete;
    ~Client() { close(socket); }
    void write(const std::string& text) const
    {
        EXPECT_EQ(::send(socket, text.data(), text.size(), MSG_NOSIGNAL), ssize_t(text.size()));
    }

    int socket;
};

struct ConsoleTest : testing::Test {
    test::Stage stage{100, 100};
    Console* console = stage.director()->getConsole();
    const std::map<std::string, Console::Command> commands = console->getCommands();   // tests may replace them
    int port = 0;

    void SetUp() override
    {
        const int listening = socket(AF_INET, SOCK_STREAM, 0);
        ASSERT_EQ(listen(listening, 300), 0);
        sockaddr_in address;
        socklen_t size = sizeof address;
        getsockname(listening, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        ASSERT_TRUE(console->listenOnFileDescriptor(listening));
    }
    void TearDown() override
    {
        console->setLogSent(false);
        console->stop();
        for (const auto& [name, command] : commands) console->addCommand(command);
    }
    /// Reads until the text ends with `end`, while the game continues.
    std::string read(const Client& client, const std::string& end = prompt)
    {
        std::string text;
        for (int i = 0; i < 5000 && !text.ends_with(end); ++i) {
            stage.step();
            pollfd readable{client.socket, POLLIN, 0};
            if (poll(&readable, 1, 1) <= 0) continue;
            char buffer[10000];
            const ssize_t size = recv(client.socket, buffer, sizeof buffer, 0);
            if (size <= 0) return text + "[closed]";
            text.append(buffer, size);
        }
        return text;
    }
    std::string ask(const Client& client, const std::string& line, const std::string& end = prompt)
    {
        client.write(line + "\n");
        return read(client, end);
    }
};

TEST_F(ConsoleTest, RepliesToEachLine)
{
    Client client(port);
    EXPECT_EQ(read(client), prompt);
    const std::string unknown = "Unknown command. Type 'help' for options\n\0"s + prompt;
    const std::string noNumbers = "touch: invalid arguments.\n" + prompt;
    const struct {
        std::string line, answer;
    } cases[] = {
        {"", unknown},
        {"dance", unknown},
        {"fps", "FPS is: off\n" + prompt},
        {"fps on\r", prompt},
        {"fps maybe", "FPS is: on\n" + prompt},
        {"projection", "Current projection: 3d\n" + prompt},
        {"projection 2d", prompt},
        {"projection", "Current projection: 2d\n" + prompt},
        {"projection 4d", "Unsupported argument: '4d'. Supported arguments: '2d' or '3d'\n" + prompt},
        {"texture x", "Unsupported argument: 'x'. Supported arguments: 'flush' or nothing" + prompt},
        {"debugmsg", "Debug message is: off\n" + prompt},
        {"touch tap 1", noNumbers},
        {"touch tap a b", noNumbers},
        {"touch swipe 0 0 1e9 0", noNumbers},
        {"touch tap nan inf", noNumbers},
        {"uploadx a QUJD", "upload: invalid args! Type 'help' for options\n\0"s + prompt},
        {"upload a/exit", "upload: invalid file name!\n\0"s + prompt},
        {"upload a", "upload: invalid file name!\n\0"s + prompt},
        {"upload .hidden QUJD", "upload: invalid file name!\n\0"s + prompt},
        {"upload  QUJD", "upload: invalid file name!\n\0"s + prompt},
        {std::string(100000, 'x'), unknown},
    };
    for (auto& [line, answer] : cases) EXPECT_EQ(ask(client, line), answer) << line.substr(0, 100);
}

TEST_F(ConsoleTest, HelpListsTheCommandsByName)
{
    Client client(port);
    read(client);
    console->addCommand({"averyveryveryveryveryverylongname", "of mine", {}});
    const std::string help = ask(client, "help");
    std::string names;
    for (std::size_t i = help.find("\n\t"); i != help.npos; i = help.find("\n\t", i + 1))
        names += help.substr(i + 2, help.find('\t', i + 2) - i - 2) + " ";
    EXPECT_EQ(names,   // all commands but the first
        "config debugmsg director exit fileutils fps help projection resolution scenegraph texture touch upload ");
    EXPECT_NE(help.find("\tfileutils\t\tFlush"), help.npos);
    EXPECT_NE(help.find("\tfps\t\t\tTurn"), help.npos);
}

TEST_F(ConsoleTest, ControlsAPausedGame)
{
    Client client(port);
    read(client);
    auto* director = stage.director();
    ask(client, "director pause");
    EXPECT_TRUE(director->isPaused());
    stage.scene()->addChild(Node::create(), 0, 7);
    EXPECT_EQ(ask(client, "scenegraph", "Total Nodes: 2\n" + prompt),
        prompt + "\n " + stage.scene()->getDescription() + "\n- <Node | Tag = 7\nTotal Nodes: 2\n" + prompt);
    ask(client, "director resume");
    EXPECT_FALSE(director->isPaused());

    ask(client, "director stop");
    const unsigned frames = director->getTotalFrames();
    ask(client, "fps on");
    EXPECT_EQ(director->getTotalFrames(), frames);
    ask(client, "director start");
    stage.steps(2);
    EXPECT_GT(director->getTotalFrames(), frames);
}

TEST_F(ConsoleTest, RepliesBetweenFrames)
{
    Client client(port);
    read(client);
    auto& runLoop = platform::Platform::getInstance()->runLoop();   // no frames run in this test
    runLoop.quit(0);
    runLoop.run();   // or the run below could end at once, because an earlier test has ended the game
    const std::jthread player([&] {
        client.write("fps\n");
        pollfd readable{client.socket, POLLIN, 0};
        const int answers = poll(&readable, 1, 5000);
        runLoop.post([&, answers] { runLoop.quit(answers); });
    });
    EXPECT_EQ(runLoop.run(), 1);
}

TEST_F(ConsoleTest, SwipesPixelByPixel)
{
    std::string heard;
    auto* listener = EventListenerTouchOneByOne::create();
    listener->onTouchBegan = [&](Touch*, Event*) { return heard += "b", true; };
    listener->onTouchMoved = [&](Touch* touch, Event*) {
        heard += "m";
        EXPECT_NEAR(touch->getLocationInView().x, 2 * touch->getLocationInView().y, 0.001f) << "a straight way";
    };
    listener->onTouchEnded = [&](Touch*, Event*) { heard += "e"; };
    stage.director()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, stage.scene());
    Client client(port);
    read(client);
    ask(client, "touch swipe 0 0 10 5");
    EXPECT_EQ(heard, "bmmmmmmmmme");
    heard.clear();
    ask(client, "touch tap 10 5");
    EXPECT_EQ(heard, "be");
}

TEST_F(ConsoleTest, SimulatesTapsDuringTextInput)
{
    struct : IMEDelegate {
        bool canAttachWithIME() override { return true; }
        bool isTouchedWhileTyping(const Vec2& point) override { return touched = point, false; }
        Vec2 touched;
    } text;
    text.attachWithIME();
    stage.director()->getOpenGLView()->setIMEKeyboardState(true);
    Client client(port);
    read(client);
    ask(client, "touch tap 10 20");
    EXPECT_NEAR(text.touched.y, 80, 0.001f);
    stage.director()->getOpenGLView()->setIMEKeyboardState(false);
}

TEST_F(ConsoleTest, IgnoresIncompleteUploads)
{
    const std::string folder = FileUtils::getInstance()->getWritablePath();
    const auto content = [&](const std::string& name) {
        return FileUtils::getInstance()->getStringFromFile(folder + name);
    };
    Client client(port);
    read(client);
    EXPECT_EQ(ask(client, "upload console-test QUJD"), prompt);
    EXPECT_EQ(content("console-test"), "ABC");
    {
        Client broken(port);
        broken.write("upload console-test RE");
        broken.write("VG");
    }
    std::string text;
    for (int i = 0; i < 100000; ++i) text += "QUJD";
    EXPECT_EQ(ask(client, "upload console-test2 " + text), prompt);
    EXPECT_EQ(content("console-test2").size(), 300000u);
    EXPECT_EQ(content("console-test"), "ABC") << "half a line is no upload";
    EXPECT_EQ(ask(client, "upload console-test QQ==QkM=REVG\r"), prompt);
    EXPECT_EQ(content("console-test"), "ABCDEF") << "encoded piece by piece";
    EXPECT_EQ(ask(client, "upload console-test "), prompt);
    EXPECT_EQ(content("console-test"), "");
    for (const char* name : {"console-test", "console-test2"}) std::filesystem::remove(folder + name);
}

TEST_F(ConsoleTest, ForwardsTheLog)
{
    Client client(port);
    read(client);
    ask(client, "debugmsg on");
    std::thread([] { cc::log("from %s", "afar"); }).join();
    EXPECT_EQ(read(client, "\n"), "from afar\n");
    ask(client, "debugmsg off");
    cc::log("not this");
    EXPECT_EQ(ask(client, "fps"), "FPS is: off\n" + prompt);
}

TEST_F(ConsoleTest, NeverReusesTheNumberOfAClient)
{
    int asked = 0;
    console->addCommand({"fps", "", [&](int client, const std::string& arguments) {
                             asked = client;
                             console->send(client, "<" + arguments + ">");
                         }});
    auto first = std::make_unique<Client>(port);
    read(*first);
    EXPECT_EQ(ask(*first, "fps a  b "), "<a  b>" + prompt);
    EXPECT_EQ(ask(*first, "exit"), "[closed]");
    first = nullptr;
    const int gone = asked;
    Client second(port);
    read(second);
    console->send(gone, "not for you");
    EXPECT_EQ(ask(second, "fps"), "<>" + prompt);
    EXPECT_NE(asked, gone);
}

TEST_F(ConsoleTest, ServesManyClientsWithIncompleteLines)
{
    std::vector<std::unique_ptr<Client>> clients;
    for (int i = 0; i < 200; ++i) {
        clients.push_back(std::make_unique<Client>(port));
        clients.back()->write("help\nhelp\nscenegr");
    }
    for (int i = 0; i < 100; ++i) clients[i] = nullptr;   // disconnected without "exit"
    for (int i = 100; i < 200; ++i) clients[i]->write("aph\n");
    const std::string end = "Total Nodes: 1\n" + prompt;
    for (int i = 100; i < 200; ++i) ASSERT_TRUE(read(*clients[i], end).ends_with(end));
}

TEST_F(ConsoleTest, RepliesAfterAClientHasClosedItsSide)
{
    console->addCommand({"exit", "of the game", [](int, const std::string&) { FAIL() << "nobody said that"; }});
    Client client(port);
    read(client);
    client.write("debugmsg\n");
    shutdown(client.socket, SHUT_WR);
    EXPECT_EQ(read(client, "[closed]"), "Debug message is: off\n" + prompt + "[closed]");
}

TEST_F(ConsoleTest, RunsNoCommandsOfAWebsite)
{
    int runs = 0;
    console->addCommand({"fps", "", [&](int, const std::string&) { ++runs; }});
    const std::string post = "POST / HTTP/1.1\r\nHost: localhost\r\n\r\nfps\nfps\n";
    const std::string handshake = "\x16\x03\x01\x07\x78\x01 \nfps\nfps\n";
    for (const std::string& request : {post, handshake})
        for (std::size_t cut = 1; cut <= request.size(); ++cut) {   // sends two packets, and finally only one
            Client website(port);
            read(website);
            website.write(request.substr(0, cut));
            stage.step();
            // This fails if the console has closed the connection already.
            ::send(website.socket, &request[cut], request.size() - cut, MSG_NOSIGNAL);
            ASSERT_EQ(read(website, "[closed]"), "[closed]") << request << cut;
        }
    Client developer(port);
    read(developer);
    ask(developer, "fps");
    EXPECT_EQ(runs, 1);
}

TEST_F(ConsoleTest, ListensOnlyLocallyByDefault)
{
    const auto announcement = [&] {
        console->stop();
        testing::internal::CaptureStdout();
        console->listenOnTCP(0);
        return testing::internal::GetCapturedStdout();
    };
    EXPECT_TRUE(announcement().starts_with("cc: Console: listening on  127.0.0.1 : "));
    console->setAddress(INADDR_LOOPBACK + 1);
    EXPECT_TRUE(announcement().starts_with("cc: Console: listening on  127.0.0.2 : "));
    console->setAddress(INADDR_LOOPBACK);
}

TEST_F(ConsoleTest, ListensOnceAtATime)
{
    EXPECT_FALSE(console->listenOnTCP(0));
    console->stop();
    for (int port : {-1, 70000}) EXPECT_FALSE(console->listenOnTCP(port));
    EXPECT_FALSE(console->listenOnFileDescriptor(0));
    EXPECT_TRUE(console->listenOnTCP(0));
    console->stop();
    console->stop();
    EXPECT_TRUE(console->listenOnTCP(0));
}

}
