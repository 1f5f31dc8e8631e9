#pragma once

#include "engine/base/Vector.h"
#include "engine/file/Json.h"
#include "engine/scene/event/EventDispatcher.h"

namespace ccs {

/// Base class of conditions and actions. A game registers its own ones in the ObjectFactory.
class TriggerPart : public cc::Ref {
public:
    virtual void serialize(const cc::Json&) {}   // gets the entry in the file
    virtual bool init() { return true; }         // called after serialize
    virtual void removeAll() {}                  // called when the trigger is removed
};

class BaseTriggerCondition : public TriggerPart {
public:
    virtual bool detect() = 0;
};

class BaseTriggerAction : public TriggerPart {
public:
    virtual void done() = 0;
};

/// A rule of a scene. When one of its events occurs and one of its conditions is true, it runs all its actions. Its
/// events are custom events whose names are numbers.
class TriggerObj : public cc::Ref {
public:
    static TriggerObj* create() { return cc::autoreleased<TriggerObj>(); }
    TriggerObj();
    ~TriggerObj() override;

    void serialize(cc::Json trigger);   // also starts to listen to its events
    unsigned getId() const { return _id; }
    bool detect();   // also true if there are no conditions
    void done();
    void removeAll();

private:
    void listenTo(int event);

    unsigned _id = -1u;
    cc::Vector<BaseTriggerCondition*> _conditions;
    cc::Vector<BaseTriggerAction*> _actions;
    cc::Vector<cc::EventListener*> _listeners;
    cc::RefPtr<cc::EventDispatcher> _dispatcher;
};

}
