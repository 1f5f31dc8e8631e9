#include "platform/Platform.h"
#include "tests/platform/TemporaryFolder.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <gtest/gtest.h>

using namespace platform;

namespace {

/// Records the events of a surface as texts.
class Notes : public SurfaceListener {
public:
    std::vector<std::string> take() { return std::exchange(_notes, {}); }

private:
    void touches(TouchPhase phase, std::span<const TouchPoint> points) override
    {
        constexpr const char* names[]{"began", "moved", "ended", "cancelled"};
        for (const auto& [id, x, y] : points)
            _notes.push_back(
                std::string(names[int(phase)]) + " " + std::to_string(int(x)) + "," + std::to_string(int(y)));
    }
    void insertText(std::string_view text) override { _notes.push_back("text " + std::string(text)); }
    void deleteBackward() override { _notes.push_back("delete"); }
    void composeText(std::string_view text) override { _notes.push_back("compose " + std::string(text)); }
    void editText(TextKey key, bool byWord, bool selecting) override
    {
        constexpr const char* names[]{
            "left", "right", "start", "end", "erase left", "erase right", "select all", "copy", "cut", "paste"};
        _notes.push_back(names[int(key)] + std::string(byWord ? " by word" : "") + (selecting ? " selecting" : ""));
    }
    void keyboard(KeyboardPhase phase, const KeyboardFrame&, const KeyboardFrame& end, float seconds) override
    {
        constexpr const char* names[]{"will show", "did show", "will hide", "did hide"};
        _notes.push_back(names[int(phase)]);
        EXPECT_EQ(0, end.height);
        EXPECT_EQ(0, seconds);
    }
    void resized(int width, int height) override
    {
        _notes.push_back("resized " + std::to_string(width) + "," + std::to_string(height));
    }

    std::vector<std::string> _notes;
};

using Words = std::vector<std::string>;

/// The window uses an off-screen driver of SDL, so the tests need no display.
class SurfaceTest : public testing::Test {
protected:
    SurfaceTest()
    {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        setenv("DISPLAY", "none", 1);
    }
    std::unique_ptr<Platform> start(bool offscreen, int width = 40, int height = 30)
    {
        auto platform = Platform::create(
            {.data = folder.path(), .offscreen = offscreen, .width = width, .height = height, .fitsScreen = true});
        platform->surface().listener = &notes;
        return platform;
    }

    const TemporaryFolder folder;
    Notes notes;
};

std::vector<std::uint8_t> drawSomething(Surface& surface)
{
    surface.makeCurrent();
    glClearColor(0.2f, 0.4f, 0.6f, 0.5f);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    glScissor(3, 4, 10, 20);
    glClearColor(1, 0.5f, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);

    std::vector<std::uint8_t> pixels(surface.width() * surface.height() * 4);
    glReadPixels(0, 0, surface.width(), surface.height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    surface.present();
    return pixels;
}

TEST_F(SurfaceTest, DrawsTheSameInAWindowAndOffscreen)
{
    std::vector<std::uint8_t> pictures[2];
    for (const bool offscreen : {false, true}) {
        const auto platform = start(offscreen);
        pictures[offscreen] = drawSomething(platform->surface());
        GLint depth, stencil;
        glGetIntegerv(GL_DEPTH_BITS, &depth);
        glGetIntegerv(GL_STENCIL_BITS, &stencil);
        EXPECT_EQ(24, depth);
        EXPECT_EQ(8, stencil);
    }
    EXPECT_EQ(pictures[0], pictures[1]);
    EXPECT_EQ(
        (std::vector<std::uint8_t>{51, 102, 153, 128}), std::vector(pictures[0].begin(), pictures[0].begin() + 4));
}

TEST_F(SurfaceTest, IsOffscreenWithoutADisplay)
{
    unsetenv("DISPLAY");
    unsetenv("WAYLAND_DISPLAY");
    const auto platform = start(false);
    EXPECT_FALSE(SDL_WasInit(SDL_INIT_VIDEO));
    EXPECT_EQ(40, platform->surface().width());
}

TEST_F(SurfaceTest, FitsOnTheScreen)
{
    const auto platform = start(false, 4000, 3000);
    EXPECT_EQ(4000, platform->surface().width());   // the game starts with this size, and is then scaled down
    platform->runLoop().onTick = [&] { platform->runLoop().quit(0); };
    platform->runLoop().startDisplayLink(1);
    platform->runLoop().run();
    EXPECT_LT(platform->surface().width(), 4000);
    EXPECT_NEAR(4 / 3.0, double(platform->surface().width()) / platform->surface().height(), 0.01);
}

// If the X server is gone, the process ends while the window is closed, and the game still saves.
TEST_F(SurfaceTest, SavesWhileTheWindowIsClosed)
{
    auto platform = start(false);
    std::optional<bool> isSaved;
    const SDL_EventFilter save = [](void* isSaved, SDL_Event*) {
        *static_cast<std::optional<bool>*>(isSaved) = Platform::getInstance()->storage().flush();
        return 0;
    };
    SDL_AddEventWatch(save, &isSaved);
    platform = nullptr;
    SDL_DelEventWatch(save, &isSaved);
    if (!isSaved) GTEST_SKIP() << "On top of SDL 3, SDL 2 sends no event while it closes a window.";
    EXPECT_TRUE(*isSaved);
}

TEST_F(SurfaceTest, ReportsTheKeyboard)
{
    const auto platform = start(true);
    Surface& surface = platform->surface();
    surface.showKeyboard(false);
    surface.showKeyboard(true);
    surface.showKeyboard(true);
    EXPECT_TRUE(surface.isKeyboardShown());
    EXPECT_EQ((Words{"will show", "did show"}), notes.take());
    surface.showKeyboard(false);
    EXPECT_FALSE(surface.isKeyboardShown());
    EXPECT_EQ((Words{"will hide", "did hide"}), notes.take());
}

class WindowTest : public SurfaceTest {
protected:
    void send(SDL_Event event) { SDL_PushEvent(&event); }
    void sendMouse(Uint32 type, Uint8 button, int x, int y)
    {
        SDL_Event event{type};
        event.button.button = button;
        event.button.state = type == SDL_MOUSEBUTTONDOWN;
        event.button.x = x;
        event.button.y = y;
        send(event);
    }
    void sendMotion(Uint32 buttons, int x, int y)
    {
        SDL_Event event{SDL_MOUSEMOTION};
        event.motion.state = buttons;
        event.motion.x = x;
        event.motion.y = y;
        send(event);
    }
    void sendFinger(Uint32 type, SDL_FingerID id, float x, float y)
    {
        SDL_Event event{type};
        event.tfinger.fingerId = id;
        event.tfinger.x = x;
        event.tfinger.y = y;
        send(event);
    }
    void sendKey(SDL_Keycode key, Uint16 modifiers = 0, SDL_Scancode scancode = SDL_SCANCODE_UNKNOWN)
    {
        SDL_Event event{SDL_KEYDOWN};
        event.key.keysym.scancode = scancode;
        event.key.keysym.sym = key;
        event.key.keysym.mod = modifiers;
        send(event);
    }
    /// False if SDL 2 is only a wrapper of SDL 3, because that crashes if a program sends texts.
    static bool takesTexts()
    {
        SDL_version version;
        SDL_GetVersion(&version);
        return version.patch < 50;
    }
    void sendText(Uint32 type, const char* text)
    {
        SDL_Event event{type};
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        send(event);
    }
    void sendWindow(Uint8 what, int width = 0, int height = 0)
    {
        SDL_Event event{SDL_WINDOWEVENT};
        event.window.event = what;
        event.window.data1 = width;
        event.window.data2 = height;
        send(event);
    }
    /// Runs until the next tick, and returns the events since the last call.
    Words outcome()
    {
        platform->runLoop().onTick = [this] { platform->runLoop().quit(0); };
        platform->runLoop().startDisplayLink(1);
        platform->runLoop().run();
        return notes.take();
    }

    const std::unique_ptr<Platform> platform = start(false);
};

TEST_F(WindowTest, ReportsTheLeftButtonAndFingersAsTouches)
{
    outcome();
    sendMotion(0, 1, 1);
    sendMouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_MIDDLE, 2, 2);
    sendMouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 3, 4);
    sendFinger(SDL_FINGERDOWN, 0, 0.5f, 0.5f);
    for (int x = 5; x < 10; ++x) sendMotion(SDL_BUTTON_LMASK, x, 6);
    sendFinger(SDL_FINGERMOTION, 0, 0.5f, 1);
    EXPECT_EQ((Words{"began 3,4", "began 20,15", "moved 9,6", "moved 20,30"}), outcome()) << "one move a refresh";
    sendMotion(SDL_BUTTON_LMASK, 11, 6);
    sendMouse(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 11, 6);
    sendFinger(SDL_FINGERUP, 0, 0, 0);
    EXPECT_EQ((Words{"ended 11,6", "ended 0,0"}), outcome());
}

TEST_F(WindowTest, SimulatesARestingFingerWithTheRightButton)
{
    outcome();
    sendMouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, 1, 2);
    sendMotion(SDL_BUTTON_RMASK, 3, 4);
    sendMouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 3, 4);
    sendMotion(SDL_BUTTON_LMASK | SDL_BUTTON_RMASK, 5, 6);
    EXPECT_EQ((Words{"began 1,2", "began 3,4", "moved 5,6"}), outcome());
    sendMotion(SDL_BUTTON_LMASK | SDL_BUTTON_RMASK, 7, 8);
    sendMouse(SDL_MOUSEBUTTONUP, SDL_BUTTON_RIGHT, 7, 8);
    sendMouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, 7, 8);
    EXPECT_EQ((Words{"ended 1,2", "began 7,8", "moved 7,8"}), outcome());
    sendMotion(SDL_BUTTON_LMASK | SDL_BUTTON_RMASK, 9, 9);
    sendWindow(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_EQ((Words{"cancelled 9,9", "cancelled 7,8"}), outcome());
}

TEST_F(WindowTest, CancelsTheTouchWhenItLosesTheFocus)
{
    outcome();
    sendMouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 3, 4);
    outcome();
    sendWindow(SDL_WINDOWEVENT_FOCUS_LOST);
    sendMotion(SDL_BUTTON_LMASK, 5, 6);   // the button was released outside, but SDL doesn't know that
    EXPECT_EQ(Words{"cancelled 3,4"}, outcome());
    sendMotion(SDL_BUTTON_LMASK, 5, 6);
    sendMouse(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 7, 8);   // SDL reports only the end of the next click
    EXPECT_EQ((Words{"began 7,8", "ended 7,8"}), outcome());
}

TEST_F(WindowTest, CancelsTouchesBeforeItReportsTheBackground)
{
    outcome();
    sendMouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 3, 4);
    outcome();
    Words heard;
    platform->runLoop().onEnterBackground = [&] { heard = notes.take(); };
    sendWindow(SDL_WINDOWEVENT_MINIMIZED);
    sendWindow(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_EQ(Words{}, outcome());
    EXPECT_EQ(Words{"cancelled 3,4"}, heard);
}

TEST_F(WindowTest, ReportsTypedTextOnlyWhileTheKeyboardIsShown)
{
    if (!takesTexts()) GTEST_SKIP();
    const auto type = [this] {
        sendText(SDL_TEXTEDITING, "zhong");
        for (const char* piece : {"中文", "输入"}) sendText(SDL_TEXTINPUT, piece);
        for (const SDL_Keycode key : {SDLK_RETURN, SDLK_a, SDLK_BACKSPACE}) sendKey(key);
        sendKey(SDLK_LEFT);
        sendKey(SDLK_HOME, KMOD_LSHIFT);
        for (const SDL_Keycode key : {SDLK_RIGHT, SDLK_BACKSPACE, SDLK_v}) sendKey(key, KMOD_LCTRL);
    };
    outcome();
    type();
    EXPECT_EQ(Words{}, outcome());

    platform->surface().showKeyboard(true);
    notes.take();
    type();
    EXPECT_EQ((Words{"compose zhong", "text 中文输入", "text \n", "delete", "left", "start selecting", "right by word",
                  "erase left by word", "paste"}),
        outcome());

    sendKey(0x43C, KMOD_LCTRL, SDL_SCANCODE_V);   // Ctrl+V on a Russian keyboard
    sendText(SDL_TEXTINPUT, "м");
    sendKey(0x43C, 0, SDL_SCANCODE_V);
    sendText(SDL_TEXTINPUT, "м");
    sendKey(SDLK_a, KMOD_LCTRL, SDL_SCANCODE_Q);   // Ctrl+A on a French keyboard
    EXPECT_EQ((Words{"paste", "text м", "select all"}), outcome());
}

TEST_F(WindowTest, KeepsTheClipboard)
{
    platform->surface().setClipboard("中文");
    EXPECT_EQ("中文", platform->surface().clipboard());
}

TEST_F(WindowTest, DoesNotSendComposedTextToTheNextField)
{
    if (!takesTexts()) GTEST_SKIP();
    outcome();
    Surface& surface = platform->surface();
    surface.showKeyboard(true);
    sendText(SDL_TEXTEDITING, "한");
    outcome();
    surface.showKeyboard(false);
    surface.endComposing();
    sendWindow(SDL_WINDOWEVENT_FOCUS_LOST);
    outcome();
    surface.showKeyboard(true);
    notes.take();
    const auto decide = [this](const char* text) {   // input methods send both when a word is complete
        sendText(SDL_TEXTEDITING, "");
        sendText(SDL_TEXTINPUT, text);
    };
    decide("한");
    EXPECT_EQ(Words{"compose "}, outcome());
    sendText(SDL_TEXTEDITING, "글");
    outcome();
    surface.endComposing();   // the player has tapped elsewhere in the same field, which keeps the word
    decide("글");
    EXPECT_EQ(Words{"compose "}, outcome());
    sendText(SDL_TEXTEDITING, "한");
    decide("한");
    EXPECT_EQ((Words{"compose 한", "text 한"}), outcome());

    // A key that the input method doesn't handle completes the word. SDL reports the key first.
    sendText(SDL_TEXTEDITING, "viê");
    sendKey(SDLK_LSHIFT);
    sendText(SDL_TEXTEDITING, "việt");
    sendKey(SDLK_LEFT);
    decide("việt");
    EXPECT_EQ((Words{"compose viê", "compose việt", "text việt", "left"}), outcome());
    sendText(SDL_TEXTEDITING, "nam");
    sendKey(SDLK_LCTRL, KMOD_LCTRL);   // completes the word in some input methods
    decide("nam");
    sendKey(SDLK_a, KMOD_LCTRL);
    EXPECT_EQ((Words{"compose nam", "text nam", "select all"}), outcome());
    sendText(SDL_TEXTEDITING, "hoi");
    sendWindow(SDL_WINDOWEVENT_FOCUS_LOST);
    sendText(SDL_TEXTEDITING, "");
    EXPECT_EQ((Words{"compose hoi", "text hoi", "compose "}), outcome());
}

TEST_F(WindowTest, ReportsComposedTextBeforeTheKeyThatCompletesIt)
{
    if (!takesTexts()) GTEST_SKIP();
    constexpr auto edit = SDL_TEXTEDITING, text = SDL_TEXTINPUT, key = SDL_KEYDOWN;
    struct Event {
        Uint32 type;
        const char* text;   // of a key: its letter
    };
    const struct {
        const char* name;
        std::vector<Event> events;
        const char* expected;
    } recordings[]{
        {"Hangul, fcitx5", {{edit, "한"}, {key, " "}, {text, " "}, {text, "한"}, {edit, ""}}, "한 "},
        {"Hangul, ibus", {{edit, "한"}, {key, " "}, {text, " "}, {edit, ""}, {text, "한"}, {edit, ""}}, "한 "},
        {"Hindi, ibus", {{edit, "म्"}, {key, "\r"}, {edit, "म्"}, {text, "म"}, {edit, ""}}, "म\n"},
        {"Hangul, fcitx5, SDL 3", {{text, "한"}, {key, " "}, {text, " "}}, "한 "},
        {"Hangul, ibus, SDL 3", {{edit, "한"}, {edit, ""}, {text, "한"}, {key, " "}, {text, " "}}, "한 "},
        {"Hindi, ibus, SDL 3", {{edit, "म्"}, {edit, "म्"}, {edit, ""}, {text, "म"}, {key, "\r"}}, "म\n"},
        {"two keys in one refresh", {{edit, "한"}, {key, " "}, {text, " "}, {text, "한"}, {edit, "ㄱ"}}, "한 ㄱ"},
        {"two syllables, SDL 3", {{text, "한"}, {key, " "}, {text, " "}, {edit, "글"}, {text, "글"}}, "한 글"},
    };
    outcome();
    platform->surface().showKeyboard(true);
    notes.take();
    for (const auto& [name, events, expected] : recordings) {
        for (const auto& [type, text] : events) type == key ? sendKey(text[0]) : sendText(type, text);
        std::string typed, composed;
        for (const std::string& note : outcome()) {
            const bool isFinal = note.starts_with("text ");
            composed = note.substr(note.find(' ') + 1);
            if (isFinal) typed += std::exchange(composed, {});
        }
        EXPECT_EQ(expected, typed + composed) << name;
    }

    // Pinyin continues after a key that it doesn't handle.
    sendText(SDL_TEXTEDITING, "ni hao");
    sendKey(SDLK_a, KMOD_LCTRL);
    EXPECT_EQ((Words{"compose ni hao", "select all"}), outcome());
    sendText(SDL_TEXTINPUT, "你好");
    EXPECT_EQ(Words{"text 你好"}, outcome());

    // If the player has switched the preview off, Ctrl still completes the word.
    sendKey(SDLK_LCTRL, KMOD_LCTRL);
    sendText(SDL_TEXTINPUT, "한");
    EXPECT_EQ(Words{"text 한"}, outcome());

    // SDL reports events that come during a handler only in the next refresh.
    platform->runLoop().onLowMemory = [this] { sendText(SDL_TEXTINPUT, "글"); };
    sendText(SDL_TEXTEDITING, "글");
    send({SDL_APP_LOWMEMORY});
    sendKey(SDLK_LEFT);
    EXPECT_EQ((Words{"compose 글", "left"}), outcome());
}

TEST_F(WindowTest, ReportsItsStateAndSize)
{
    outcome();
    Words states;
    platform->runLoop().onEnterBackground = [&] { states.push_back("background"); };
    platform->runLoop().onEnterForeground = [&] { states.push_back("foreground"); };
    sendWindow(SDL_WINDOWEVENT_RESTORED);   // ignored: the window was maximised, not minimised
    sendWindow(SDL_WINDOWEVENT_MINIMIZED);
    sendWindow(SDL_WINDOWEVENT_RESTORED);
    sendWindow(SDL_WINDOWEVENT_SIZE_CHANGED, 80, 50);
    EXPECT_EQ(Words{"resized 80,50"}, outcome());
    EXPECT_EQ((Words{"background", "foreground"}), states);
    EXPECT_EQ(80, platform->surface().width());

    states.clear();
    platform->runLoop().onLowMemory = [&] { states.push_back("low memory"); };
    platform->runLoop().onOpenURL = [&](const std::string& url) { states.push_back(url); };
    send({SDL_APP_LOWMEMORY});
    outcome();
    EXPECT_EQ(Words{"low memory"}, states);
    EXPECT_TRUE(callRunningClient({.data = folder.path()}, "game://level/2"));
    outcome();
    EXPECT_EQ("game://level/2", states.back());
    if (takesTexts()) {
        for (const char* text : {"no link", "game://level/3"}) send({.drop = {SDL_DROPTEXT, 0, SDL_strdup(text), 0}});
        outcome();
        EXPECT_EQ("game://level/3", states.back());
    }

    states.clear();
    send({SDL_QUIT});
    platform->runLoop().onTick = [] { FAIL(); };
    EXPECT_EQ(0, platform->runLoop().run());
    EXPECT_EQ(Words{"background"}, states);
}

}
