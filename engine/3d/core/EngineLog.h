#pragma once

#include "engine/3d/core/Timer.h"

#include <deque>
#include <optional>
#include <string>

namespace H3D {

struct LogMessage {
    enum Level { Error = 1, Warning, Info, DebugInfo };

    std::string text;
    int level = 0;
    float time = 0;   // seconds since the engine started
    bool isShown = false;
};

/// Keeps the engine's messages until the game reads them. When it is full, new messages are dropped. Errors and
/// warnings also go to the console at once, except while the engine starts.
class EngineLog {
public:
    [[gnu::format(printf, 3, 4)]] void write(LogMessage::Level level, const char* format, ...);

    /// Removes the oldest message and returns it. Prints it to the console, unless it was printed before.
    std::optional<LogMessage> getMessage();

private:
    Timer _timer{true};
    std::deque<LogMessage> _messages;
};

}
