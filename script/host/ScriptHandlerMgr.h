#pragma once

#include "engine/base/Permanent.h"
#include "script/bind/Callback.h"

#include <unordered_map>
#include <vector>

namespace cc {

/// Stores the Lua functions that handle the events of an object, one for each type of event. They are removed when the
/// object is destroyed.
class ScriptHandlerMgr : public ScriptObject, public Permanent<ScriptHandlerMgr> {
public:
    /// Scripts use these numbers.
    enum class HandlerType {
        NODE = 0,
        MENU_CLICKED = 1,
        TOUCHES = 4,
        KEYPAD,
        ACCELEROMETER,
        CONTROL_FIRST,           // nine types for the events of controls
        WEB_SOCKET_FIRST = 16,   // opened, message, closed, error
        GL_NODE_DRAW = 20,
        VIEW_FIRST,   // nine types for scroll views and tables
        HTTP_REPLY = 30,
        KEY_FIRST = 38,       // pressed, released
        TOUCH_FIRST = 40,     // began, moved, ended, cancelled
        TOUCHES_FIRST = 44,   // the same for listeners that get all touches at once
        MOUSE_FIRST = 48,     // down, up, moved, scrolled
        SKELETON = 52,
        CONTACT_FIRST   // begin, pre-solve, post-solve, separate
    };
    /// Calls `use` for the handler type of each of these events of a control, which are bits of Control::EventType.
    template<class Use> static void forEachControlEvent(int events, Use use)
    {
        for (int i = 0; i < 9; ++i)
            if (events & 1 << i) use(HandlerType(int(HandlerType::CONTROL_FIRST) + i));
    }

    /// Replaces an earlier one.
    void addObjectHandler(ScriptObject* object, script::Callback handler, HandlerType type);
    void removeObjectHandler(ScriptObject* object, HandlerType type);
    void removeObjectAllHandlers(ScriptObject* object)
    {
        _records.extract(object);   // taken out first, because destructors may call this function, too
    }
    script::Callback getObjectHandler(const ScriptObject* object, HandlerType type) const;   // empty if there is none

    /// Stores another object until this one is destroyed, at most one of each class.
    void attach(ScriptObject* object, Ref* attachment) { _records[object].attachments.push_back(attachment); }
    template<class T> T* getAttachment(ScriptObject* object) const
    {
        auto record = _records.find(object);
        if (record == _records.end()) return nullptr;
        for (Ref* attachment : record->second.attachments)
            if (auto* found = dynamic_cast<T*>(attachment)) return found;
        return nullptr;
    }

private:
    struct Record {
        std::vector<std::pair<HandlerType, script::Callback>> handlers;
        std::vector<RefPtr<Ref>> attachments;
    };
    std::unordered_map<const ScriptObject*, Record> _records;
};

}
