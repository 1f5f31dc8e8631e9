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

/// Keeps what the engine has to say until the game asks for it. When it is full, the oldest messages stay. Errors and
/// warnings show in the console at once, but for those about the GPU when the engine starts.
class EngineLog {
public:
    [[gnu::format(printf, 3, 4)]] void write(LogMessage::Level level, const char* format, ...);

    /// Takes the oldest message out, and shows it in the console if it hasn't been there.
    std::optional<LogMessage> getMessage();

private:
    Timer _timer{true};
    std::deque<LogMessage> _messages;
};

}
