#include "engine/base/ScriptEngine.h"

#include "engine/base/Scheduler.h"

namespace cc {

ScriptEngineManager* ScriptEngineManager::getInstance()
{
    static auto* instance = new ScriptEngineManager;   // for good: objects ask for it even when the process ends
    return instance;
}

void ScriptEngineManager::setScriptEngine(std::unique_ptr<ScriptEngineProtocol> engine)
{
    _scriptEngine = nullptr;   // first, so that what dies with it tells nobody
    _scriptEngine = std::move(engine);
}

int sendScriptEvent(const ScriptEvent& event)
{
    auto* engine = ScriptEngineManager::getInstance()->getScriptEngine();
    return engine ? engine->sendEvent(event) : 0;
}

}
