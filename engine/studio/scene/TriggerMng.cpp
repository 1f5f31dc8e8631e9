#include "engine/studio/scene/TriggerMng.h"

#include "engine/base/ScriptEngine.h"

namespace ccs {

using namespace cc;

void TriggerMng::parse(Json scene)
{
    const auto entries = scene.list("Triggers");
    if (entries.empty()) return;
    if (auto* scripts = ScriptEngineManager::getInstance()->getScriptEngine()) {
        scripts->parseConfig(ScriptEngineProtocol::ConfigType::TRIGGER, scene.at("Triggers").toString());
        return;
    }
    for (Json entry : entries) {
        auto* trigger = TriggerObj::create();
        trigger->serialize(entry);
        _triggers.pushBack(trigger);
    }
}

void TriggerMng::removeAll()
{
    for (TriggerObj* trigger : std::exchange(_triggers, {})) trigger->removeAll();
}

}
