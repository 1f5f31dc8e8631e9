#include "engine/base/ScriptEngine.h"

#include "engine/base/Scheduler.h"

namespace cc {

void ScriptEngineManager::setScriptEngine(std::unique_ptr<ScriptEngineProtocol> engine)
{
    _scriptEngine = nullptr;   // reset first, so that objects destroyed with the old engine don't notify the new one
    _scriptEngine = std::move(engine);
}

int sendScriptEvent(const ScriptEvent& event)
{
    auto* engine = ScriptEngineManager::getInstance()->getScriptEngine();
    return engine ? engine->sendEvent(event) : 0;
}

}
