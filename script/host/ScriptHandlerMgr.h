#pragma once

#include "script/bind/Callback.h"

#include <unordered_map>
#include <vector>

namespace cc {

/// Keeps what scripts attach to an object of the engine, above all the Lua functions that hear of its events: one for
/// each kind of event. All of it goes with the object.
class ScriptHandlerMgr : public ScriptObject {
public:
    /// Scripts know these by their numbers.
    enum class HandlerType {
        NODE = 0,
        MENU_CLICKED = 1,
        TOUCHES = 4,
        KEYPAD,
        ACCELEROMETER,
        CONTROL_FIRST,
        WEB_SOCKET_FIRST = 16,   // opened, message, closed, error
        GL_NODE_DRAW = 20,
        VIEW_FIRST,   // nine for what scrolls
        HTTP_REPLY = 30,
        KEY_FIRST = 38,       // pressed, released
        TOUCH_FIRST = 40,     // began, moved, ended, cancelled
        TOUCHES_FIRST = 44,   // the same for several at once
        MOUSE_FIRST = 48,     // down, up, moved, scrolled
        SKELETON = 52,
        CONTACT_FIRST   // begin, pre-solve, post-solve, separate
    };
    static constexpr int CONTROL_EVENTS = 9;   // one type for each, from CONTROL_FIRST on

    static ScriptHandlerMgr* getInstance();   // never destroyed: objects may die until the process ends

    void addObjectHandler(ScriptObject* object, script::Callback handler, HandlerType type);   // replaces another
    void removeObjectHandler(ScriptObject* object, HandlerType type);
    void removeObjectAllHandlers(ScriptObject* object)
    {
        _records.extract(object);   // first out of the map: what dies with it may come here too
    }
    script::Callback getObjectHandler(ScriptObject* object, HandlerType type) const;   // an empty one for none

    /// Something else that goes with the object, one of each class.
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
