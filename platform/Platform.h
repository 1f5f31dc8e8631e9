// What the engine needs of the machine it runs on. One Platform is made at start and lives until the process ends.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace platform {

/// Calls the game at the pace of the screen, and tells it what becomes of it.
class RunLoop {
public:
    virtual ~RunLoop() = default;

    virtual int run() = 0;   // until quit, or until the player closes the game; answers the status
    virtual void quit(int status) = 0;
    virtual void startDisplayLink(int interval) = 0;   // a tick on every such refresh; replaces the link before
    virtual void stopDisplayLink() = 0;
    virtual void post(std::function<void()> function) = 0;   // from any thread; runs on the main thread

    std::function<void()> onTick, onEnterBackground, onEnterForeground, onLowMemory;
    std::function<void()> onTimeLost;   // the process stood still for a while, and nobody has told it
    std::function<void(const std::string& url)> onOpenURL;   // another application hands the game a link
};

struct TouchPoint {
    std::intptr_t id;
    float x = 0, y = 0;   // in pixels from the upper left corner
};
enum class TouchPhase { began, moved, ended, cancelled };

struct KeyboardFrame {
    float x, y, width, height;   // in pixels from the upper left corner
};
enum class KeyboardPhase { willShow, didShow, willHide, didHide };

/// What a key does to a text, beside typing.
enum class TextKey { left, right, start, end, eraseLeft, eraseRight, selectAll, copy, cut, paste };

class SurfaceListener {
public:
    virtual ~SurfaceListener() = default;

    virtual void touches(TouchPhase phase, std::span<const TouchPoint> points) = 0;
    virtual void insertText(std::string_view text) = 0;
    virtual void deleteBackward() = 0;
    virtual void composeText(std::string_view text) = 0;   // not decided yet: takes the place of what came before
    virtual void editText(TextKey key, bool byWord, bool selecting) = 0;
    virtual void keyboard(KeyboardPhase phase, const KeyboardFrame& begin, const KeyboardFrame& end, float seconds) = 0;
    virtual void resized(int width, int height) = 0;
};

/// What OpenGL ES 2 draws on: a window, or memory that nobody sees. Framebuffer 0 is its picture.
class Surface {
public:
    virtual ~Surface() = default;

    virtual void makeCurrent() = 0;
    virtual void present() = 0;
    virtual int width() const = 0;   // in pixels
    virtual int height() const = 0;
    virtual float scale() const = 0;   // pixels to a point
    virtual void showKeyboard(bool show) = 0;
    virtual bool isKeyboardShown() const = 0;
    virtual void placeCaret(float x, float y, float height) = 0;   // in pixels: input methods open beside it
    virtual void endComposing() = 0;   // the listener keeps what was composed, or has dropped it
    virtual std::string clipboard() const = 0;
    virtual void setClipboard(const std::string& text) = 0;
    virtual void moveBy(float distance, float seconds) = 0;   // upwards, out of the keyboard's way

    SurfaceListener* listener = nullptr;
};

using Setting = std::variant<bool, int, float, double, std::string>;

/// Folders end in "/".
class Storage {
public:
    virtual ~Storage() = default;

    virtual std::string bundlePath() const = 0;      // the game, not written to
    virtual std::string documentsPath() const = 0;   // what the game writes
    virtual std::string cachesPath() const = 0;

    virtual std::optional<Setting> get(const std::string& key) const = 0;
    virtual void set(const std::string& key, Setting value) = 0;   // is on disk about a second later
    virtual void remove(const std::string& key) = 0;
    virtual bool flush() = 0;
};

/// What a file is to outlast. The disk takes milliseconds to make sure of the second.
enum class Outlasts { process, powerCut };

/// Writes a whole file or leaves the old one: beside it first, then in its place. Only a regular file is replaced, and
/// keeps its owner and its mode. False with the reason in errno.
bool writeFile(const std::string& path, std::span<const std::uint8_t> bytes, Outlasts end = Outlasts::powerCut);

/// Reads a whole regular file into the memory that `room` answers for its size, unless that is null. False with the reason
/// in errno.
bool readFile(const std::string& path, const std::function<void*(std::size_t size)>& room);
std::optional<std::string> readFile(const std::string& path, std::size_t largest = std::string().max_size());

struct Acceleration {
    double x, y, z;     // in units of gravity
    double timestamp;   // in seconds
};
enum class Orientation { portrait, portraitUpsideDown, landscapeLeft, landscapeRight };

class Device {
public:
    virtual ~Device() = default;

    virtual std::string language() const = 0;   // such as "en" or "zh"
    virtual bool isTablet() const = 0;
    virtual Orientation orientation() const = 0;
    /// Calls `onSample` once per interval. False if the device has no accelerometer.
    virtual bool startAccelerometer(double seconds, std::function<void(const Acceleration&)> onSample) = 0;
    virtual void stopAccelerometer() = 0;
};

struct Color {
    std::uint8_t r, g, b;
};
struct TextStyle {
    std::string font{};   // a family, or the name of a font file that is registered
    float size = 12;
    int width = 0, height = 0;   // 0 for as much as the text needs
    enum class Horizontal { left, center, right } horizontal = Horizontal::left;
    enum class Vertical { top, center, bottom } vertical = Vertical::top;
    Color fill{255, 255, 255};
    Color stroke{0, 0, 0};
    float strokeSize = 0;   // 0 for none
};
struct Bitmap {
    int width = 0, height = 0;
    std::vector<std::uint8_t> rgba;   // premultiplied, the upper row first
    int left = 0, top = 0;            // how far it begins outside of the text's box
};

/// A text that is laid out. Its picture costs most of the time and memory, so that is painted once somebody sees it.
class TextPicture {
public:
    virtual ~TextPicture() = default;

    virtual int width() const = 0;   // of its box, in pixels
    virtual int height() const = 0;
    /// As large as the box, or larger where letters stand out of it. Empty where no picture could be so large.
    virtual Bitmap paint() const = 0;
};

/// Where a character of a text stands, in pixels from the upper left corner of its box. The width is below 0 where one
/// writes to the left.
struct CharacterBox {
    float x = 0, y = 0, width = 0, height = 0;
};

/// Writes with the fonts of the system and of the game.
class TextRenderer {
public:
    virtual ~TextRenderer() = default;

    /// Null where there is nothing to see.
    virtual std::unique_ptr<TextPicture> layOut(const std::string& utf8, const TextStyle& style) = 0;
    /// The box of each character, and one without a width where the next would come. Those that don't fit are there too.
    virtual std::vector<CharacterBox> locate(const std::string& utf8, const TextStyle& style) = 0;
    virtual void registerFonts(const std::string& folder) = 0;
};

/// How the client was asked to start.
struct Options {
    std::string game{};   // folder of the game
    std::string data{};   // folder for what it writes; empty for the user's own
    std::string name{};   // title of the window
    std::string id{};     // name of the folders for what it writes
    bool offscreen = false;
    int width = 960, height = 640;
    bool fitsScreen = false;   // a window is smaller where the screen has not that much room
    bool fixedStep = false;    // ticks follow one another at once
    bool tablet = false;
};

class Platform {
public:
    /// Null, with a line on standard error, where there is no OpenGL to be had, or the game is running already.
    static std::unique_ptr<Platform> create(const Options& options);
    static Platform* getInstance();   // the newest that lives, or null
    virtual ~Platform();

    virtual RunLoop& runLoop() = 0;
    virtual Surface& surface() = 0;
    virtual Storage& storage() = 0;
    virtual Device& device() = 0;
    virtual TextRenderer& textRenderer() = 0;

protected:
    Platform();

private:
    Platform* _before;
};

/// Brings the client that plays with the same files to the front, and hands it a link, unless that is empty. False where
/// none does.
bool callRunningClient(const Options& options, const std::string& link);

/// Seconds on a clock that is never set.
double monotonicSeconds();

}
