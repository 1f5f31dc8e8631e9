// The services of the operating system that the engine needs. The program creates a Platform at its start, and keeps it
// until the process ends.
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

/// The main loop of the process. It calls the game for each frame, and notifies it when the player leaves it or
/// returns.
class RunLoop {
public:
    virtual ~RunLoop() = default;

    virtual int run() = 0;   // until `quit` is called, or the player closes the game; returns the exit status
    virtual void quit(int status) = 0;
    virtual void startDisplayLink(int interval) = 0;   // calls onTick once in so many refreshes of the screen
    virtual void stopDisplayLink() = 0;
    virtual void post(std::function<void()> function) = 0;   // from any thread; runs the function on the main thread

    std::function<void()> onTick, onEnterBackground, onEnterForeground, onLowMemory;
    /// The process was suspended for a while without notice, for example by a debugger.
    std::function<void()> onTimeLost;
    std::function<void(const std::string& url)> onOpenURL;   // another application has opened a link to the game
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

/// Editing commands of the keyboard.
enum class TextKey { left, right, start, end, eraseLeft, eraseRight, selectAll, copy, cut, paste };

class SurfaceListener {
public:
    virtual ~SurfaceListener() = default;

    virtual void touches(TouchPhase phase, std::span<const TouchPoint> points) = 0;
    virtual void insertText(std::string_view text) = 0;
    virtual void deleteBackward() = 0;
    virtual void composeText(std::string_view text) = 0;   // not final yet: replaces the text of the previous call
    virtual void editText(TextKey key, bool byWord, bool selecting) = 0;
    virtual void keyboard(KeyboardPhase phase, const KeyboardFrame& begin, const KeyboardFrame& end, float seconds) = 0;
    virtual void resized(int width, int height) = 0;
};

/// The surface that OpenGL ES 2 draws on, as framebuffer 0: a window, or an image in memory.
class Surface {
public:
    virtual ~Surface() = default;

    virtual void makeCurrent() = 0;
    virtual void present() = 0;
    virtual int width() const = 0;   // in pixels
    virtual int height() const = 0;
    virtual float scale() const = 0;   // pixels per point
    virtual void showKeyboard(bool show) = 0;
    virtual bool isKeyboardShown() const = 0;
    virtual void placeCaret(float x, float y, float height) = 0;   // in pixels; input methods open beside the caret
    virtual void endComposing() = 0;   // resets the input method, whose text the listener has already kept or dropped
    virtual std::string clipboard() const = 0;
    virtual void setClipboard(const std::string& text) = 0;
    virtual void moveBy(float distance, float seconds) = 0;   // moves it up, so that the keyboard doesn't cover it

    SurfaceListener* listener = nullptr;
};

using Setting = std::variant<bool, int, float, double, std::string>;

/// The folders and the settings of the game. The paths of folders end with "/".
class Storage {
public:
    virtual ~Storage() = default;

    virtual std::string bundlePath() const = 0;      // the game's own files, which it only reads
    virtual std::string documentsPath() const = 0;   // files that the game writes
    virtual std::string cachesPath() const = 0;      // files that the game can download or compute again
    virtual std::string settingsPath() const = 0;    // the settings, which only this class reads and writes

    virtual std::optional<Setting> get(const std::string& key) const = 0;
    virtual void set(const std::string& key, Setting value) = 0;   // is written to the disk about a second later
    virtual void remove(const std::string& key) = 0;
    virtual bool flush() = 0;   // writes all changes to the disk; false if that fails
};

/// Whether a written file is only safe from a crash of the process, or also from a power cut. The latter takes some
/// milliseconds, because the disk has to finish writing.
enum class Durability { survivesCrash, survivesPowerCut };

/// Writes a file completely, or leaves the old one unchanged: the bytes go to a temporary file, which then replaces the
/// old one. The owner and the mode stay the same. Only regular files are replaced. On failure, returns false and sets
/// errno.
bool writeFile(
    const std::string& path, std::span<const std::uint8_t> bytes, Durability durability = Durability::survivesPowerCut);

/// Reads a whole regular file. `allocate` gets its size, and returns the memory for it, or null to refuse. On failure,
/// returns false and sets errno.
bool readFile(const std::string& path, const std::function<void*(std::size_t size)>& allocate);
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
    std::string font{};   // the name of a font family, or of a registered font file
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
    int left = 0, top = 0;            // pixels by which the image is larger than the text's box on these sides
};

/// A text with a finished layout. Painting takes most of the time and memory, so do it only when the text becomes
/// visible.
class TextPicture {
public:
    virtual ~TextPicture() = default;

    virtual int width() const = 0;   // of its box, in pixels
    virtual int height() const = 0;
    /// Paints the text. The image is as large as the box, or larger if letters extend beyond it. It is empty if the
    /// text is too large for an image.
    virtual Bitmap paint() const = 0;
};

/// The box of a character, in pixels from the upper left corner of the text's box. In text that is written from right
/// to left, `x` is the right side, and the width is negative.
struct CharacterBox {
    float x = 0, y = 0, width = 0, height = 0;
};

/// Lays out and paints texts, with the fonts of the system and of the game.
class TextRenderer {
public:
    virtual ~TextRenderer() = default;

    /// Null if the text has no visible characters.
    virtual std::unique_ptr<TextPicture> layOut(const std::string& utf8, const TextStyle& style) = 0;
    /// The boxes of all characters, also of those that don't fit into the text's box. One more box, with the width 0,
    /// is at the end of the text.
    virtual std::vector<CharacterBox> locate(const std::string& utf8, const TextStyle& style) = 0;
    virtual void registerFonts(const std::string& folder) = 0;
};

/// The options with which the client was started.
struct Options {
    std::string game{};   // folder of the game
    std::string data{};   // folder for the files that the game writes; if empty, they go to the user's folders
    std::string name{};   // title of the window
    std::string id{};     // name of the game's folders within the user's folders
    bool offscreen = false;
    int width = 960, height = 640;
    bool fitsScreen = false;   // makes the window smaller if it is too large for the screen
    bool fixedStep = false;    // calls onTick without a pause between the frames
    bool tablet = false;
};

class Platform {
public:
    /// If OpenGL isn't available, or the game is already running, this prints the reason to standard error and returns
    /// null.
    static std::unique_ptr<Platform> create(const Options& options);
    static Platform* getInstance();   // the newest platform, or null if there is none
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

/// If the game is already running with the same folders, this brings its window to the front and passes it the link,
/// unless the link is empty. Returns false if the game isn't running.
bool callRunningClient(const Options& options, const std::string& link);

/// The time in seconds on a clock that nobody can set back, unlike the time of day.
double monotonicSeconds();

}
