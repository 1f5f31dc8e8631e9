#include "engine/3d/core/EngineLog.h"

#include "engine/base/Log.h"

#include <cstdio>

namespace H3D {

void EngineLog::writeError(const char* format, ...)
{
    std::va_list arguments;
    va_start(arguments, format);
    pushMessage(LogMessage::Error, format, arguments);
    va_end(arguments);
}

void EngineLog::writeWarning(const char* format, ...)
{
    std::va_list arguments;
    va_start(arguments, format);
    pushMessage(LogMessage::Warning, format, arguments);
    va_end(arguments);
}

void EngineLog::writeInfo(const char* format, ...)
{
    std::va_list arguments;
    va_start(arguments, format);
    pushMessage(LogMessage::Info, format, arguments);
    va_end(arguments);
}

void EngineLog::writeDebugInfo(const char* format, ...)
{
    std::va_list arguments;
    va_start(arguments, format);
    pushMessage(LogMessage::DebugInfo, format, arguments);
    va_end(arguments);
}

std::optional<LogMessage> EngineLog::getMessage()
{
    if (_messages.empty()) return {};
    LogMessage message = std::move(_messages.front());
    _messages.pop_front();
    cc::log("%s", message.text.c_str());
    return message;
}

void EngineLog::pushMessage(LogMessage::Level level, const char* format, std::va_list arguments)
{
    if (level > maxLevel || (maxMessages && _messages.size() >= maxMessages)) return;
    const float time = _timer.getElapsedTimeMS() / 1000;
    if (_messages.size() + 1 == maxMessages)
        return _messages.push_back({"Message queue is full", LogMessage::Error, time});
    char text[2048];
    std::vsnprintf(text, sizeof text, format, arguments);
    _messages.push_back({text, level, time});
}

}
