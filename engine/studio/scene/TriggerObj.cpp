#include "engine/studio/scene/TriggerObj.h"

#include "engine/scene/event/EventDispatcher.h"
#include "engine/studio/layout/ObjectFactory.h"

namespace ccs {

using namespace cc;

namespace {

/// Skips an entry if its class is unknown or not derived from T.
template<class T> void readParts(Json entries, Vector<T*>& parts)
{
    for (Json entry : entries.elements()) {
        T* part = ObjectFactory::getInstance()->create<T>(entry.text("classname"));
        if (!part) continue;
        part->serialize(entry);
        part->init();
        parts.pushBack(part);
    }
}

}

TriggerObj::TriggerObj() : _dispatcher(EventDispatcher::getInstance()) {}

TriggerObj::~TriggerObj() { removeAll(); }

void TriggerObj::serialize(Json trigger)
{
    _id = unsigned(trigger.integer("id"));
    readParts(trigger.at("conditions"), _conditions);
    readParts(trigger.at("actions"), _actions);
    for (Json event : trigger.list("events"))
        if (const int id = event.integer("id"); id >= 0) listenTo(id);
}

// A condition or an action may call removeAll, which clears _conditions and _actions during these loops.

bool TriggerObj::detect()
{
    if (_conditions.empty()) return true;
    for (std::ptrdiff_t i = 0; i < _conditions.size(); ++i)
        if (RefPtr(_conditions[i])->detect()) return true;
    return false;
}

void TriggerObj::done()
{
    for (std::ptrdiff_t i = 0; i < _actions.size(); ++i) RefPtr(_actions[i])->done();
}

void TriggerObj::removeAll()
{
    for (auto* condition : std::exchange(_conditions, {})) condition->removeAll();
    for (auto* action : std::exchange(_actions, {})) action->removeAll();
    for (auto* listener : std::exchange(_listeners, {})) _dispatcher->removeEventListener(listener);
}

void TriggerObj::listenTo(int event)
{
    _listeners.pushBack(_dispatcher->addCustomEventListener(std::to_string(event), [this](EventCustom*) {
        const RefPtr keep(this);
        if (detect()) done();
    }));
}

}
