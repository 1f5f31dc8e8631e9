#pragma once

#include "engine/base/Vector.h"
#include "engine/event/EventDispatcher.h"
#include "engine/file/Json.h"

namespace ccs {

/// What conditions and actions have in common. A game enters its classes of them in the ObjectFactory.
class TriggerPart : public cc::Ref {
public:
    virtual void serialize(const cc::Json&) {}   // its entry in the file
    virtual bool init() { return true; }         // after that
    virtual void removeAll() {}                  // its trigger ends
};

class BaseTriggerCondition : public TriggerPart {
public:
    virtual bool detect() = 0;
};

class BaseTriggerAction : public TriggerPart {
public:
    virtual void done() = 0;
};

/// A rule of a scene: at any of its events, when any of its conditions holds, it does all its actions. An event is a
/// custom event whose name is a number.
class TriggerObj : public cc::Ref {
public:
    static TriggerObj* create() { return cc::autoreleased<TriggerObj>(); }
    TriggerObj();
    ~TriggerObj() override;

    void serialize(cc::Json trigger);   // from then on it listens
    unsigned getId() const { return _id; }
    bool detect();   // true without conditions too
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
