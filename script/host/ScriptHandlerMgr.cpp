#include "script/host/ScriptHandlerMgr.h"

#include "engine/base/Callback.h"

namespace cc {

void ScriptHandlerMgr::addObjectHandler(ScriptObject* object, script::Callback handler, HandlerType type)
{
    removeObjectHandler(object, type);
    _records[object].handlers.emplace_back(type, std::move(handler));
}

void ScriptHandlerMgr::removeObjectHandler(ScriptObject* object, HandlerType type)
{
    auto record = _records.find(object);
    if (record != _records.end())
        removedFunctions += std::erase_if(record->second.handlers, [&](auto& entry) { return entry.first == type; });
}

script::Callback ScriptHandlerMgr::getObjectHandler(const ScriptObject* object, HandlerType type) const
{
    auto record = _records.find(object);
    if (record == _records.end()) return {};
    for (auto& [handlerType, handler] : record->second.handlers)
        if (handlerType == type) return handler;
    return {};
}

}
