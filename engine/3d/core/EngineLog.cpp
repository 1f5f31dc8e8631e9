#include "engine/3d/core/EngineLog.h"

#include "engine/3d/core/Modules.h"
#include "engine/base/Log.h"

#include <cstdarg>
#include <cstdio>

namespace H3D {

void EngineLog::write(LogMessage::Level level, const char* format, ...)
{
    const EngineConfig& config = Modules::config();
    const std::size_t maxMessages = config.maxNumMessages;   // 0 for no limit
    const bool isFull = maxMessages && _messages.size() >= maxMessages;
    const bool isShown = level <= LogMessage::Warning && Modules::isRunning();
    if (level > config.maxLogLevel || (isFull && !isShown)) return;
    char text[2048];
    std::va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    if (isShown) cc::log("%s", text);
    if (isFull) return;

    const float time = _timer.getElapsedTimeMS() / 1000;
    if (_messages.size() + 1 == maxMessages) _messages.push_back({"Message queue is full", LogMessage::Error, time});
    else _messages.push_back({text, level, time, isShown});
}

std::optional<LogMessage> EngineLog::getMessage()
{
    if (_messages.empty()) return {};
    LogMessage message = std::move(_messages.front());
    _messages.pop_front();
    if (!message.isShown) cc::log("%s", message.text.c_str());
    return message;
}

}
