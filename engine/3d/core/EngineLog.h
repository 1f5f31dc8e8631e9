#pragma once

#include "engine/3d/core/Timer.h"

#include <cstdarg>
#include <deque>
#include <optional>
#include <string>

namespace H3D {

struct LogMessage {
    enum Level { Error = 1, Warning, Info, DebugInfo };

    std::string text;
    int level = 0;
    float time = 0;   // seconds since the engine started
};

/// Keeps what the engine has to say until the game asks for it. When it is full, the oldest messages stay.
class EngineLog {
public:
    [[gnu::format(printf, 2, 3)]] void writeError(const char* format, ...);
    [[gnu::format(printf, 2, 3)]] void writeWarning(const char* format, ...);
    [[gnu::format(printf, 2, 3)]] void writeInfo(const char* format, ...);
    [[gnu::format(printf, 2, 3)]] void writeDebugInfo(const char* format, ...);

    /// Takes the oldest message out, and shows it in the console.
    std::optional<LogMessage> getMessage();

    int maxLevel = LogMessage::DebugInfo;
    unsigned maxMessages = 512;   // 0 for no limit

private:
    void pushMessage(LogMessage::Level level, const char* format, std::va_list arguments);

    Timer _timer{true};
    std::deque<LogMessage> _messages;
};

}
