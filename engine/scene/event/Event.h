#pragma once

#include "engine/base/Ref.h"

#include <array>
#include <span>
#include <string>

namespace cc {

class Node;
class Touch;
namespace ui {
class Widget;
}

using Touches = std::span<Touch* const>;

/// Base of all events. A script may keep an event and send it again.
class Event : public Ref {
public:
    enum class Type { TOUCH, KEYBOARD, ACCELERATION, MOUSE, FOCUS, CUSTOM };

    explicit Event(Type type) : _type(type) {}
    Type getType() const { return _type; }
    void stopPropagation() { _stopped = true; }
    bool isStopped() const { return _stopped; }
    Node* getCurrentTarget() const { return _currentTarget; }   // of the running listener; null if it has no node
    void setCurrentTarget(Node* target) { _currentTarget = target; }

private:
    friend class EventDispatcher;

    Type _type;
    bool _stopped = false;
    Node* _currentTarget = nullptr;
};

class EventTouch : public Event {
public:
    enum class EventCode { BEGAN, MOVED, ENDED, CANCELLED };
    static constexpr int MAX_TOUCHES = 5;

    EventTouch() : Event(Type::TOUCH) {}
    EventCode getEventCode() const { return _eventCode; }
    void setEventCode(EventCode code) { _eventCode = code; }
    Touches getTouches() const { return {_touches.data(), _count}; }
    void addTouch(Touch* touch)
    {
        if (_count < _touches.size()) _touches[_count++] = touch;
    }

private:
    EventCode _eventCode = EventCode::BEGAN;
    std::array<Touch*, MAX_TOUCHES> _touches;
    std::size_t _count = 0;
};

class EventKeyboard : public Event {
public:
    enum class KeyCode { KEY_NONE = 0, KEY_BACK = 7, KEY_MENU = 15 };   // other keys are plain numbers

    EventKeyboard(KeyCode keyCode, bool pressed) : Event(Type::KEYBOARD), _keyCode(keyCode), _pressed(pressed) {}
    KeyCode getKeyCode() const { return _keyCode; }
    bool isPressed() const { return _pressed; }

private:
    KeyCode _keyCode;
    bool _pressed;
};

/// An acceleration in units of gravity. In an EventAcceleration, x and y are the axes of the screen.
struct Acceleration {
    double x = 0, y = 0, z = 0;
    double timestamp = 0;
};

class EventAcceleration : public Event {
public:
    explicit EventAcceleration(const Acceleration& acceleration)
        : Event(Type::ACCELERATION), _acceleration(acceleration)
    {}
    const Acceleration& getAcceleration() const { return _acceleration; }

private:
    Acceleration _acceleration;
};

class EventMouse : public Event {
public:
    enum class MouseEventType { MOUSE_NONE, MOUSE_DOWN, MOUSE_UP, MOUSE_MOVE, MOUSE_SCROLL };

    explicit EventMouse(MouseEventType type) : Event(Type::MOUSE), _mouseEventType(type) {}
    MouseEventType getMouseEventType() const { return _mouseEventType; }
    int getMouseButton() const { return _mouseButton; }
    void setMouseButton(int button) { _mouseButton = button; }
    float getCursorX() const { return _x; }
    float getCursorY() const { return _y; }
    void setCursorPosition(float x, float y) { _x = x, _y = y; }
    float getScrollX() const { return _scrollX; }
    float getScrollY() const { return _scrollY; }
    void setScrollData(float scrollX, float scrollY) { _scrollX = scrollX, _scrollY = scrollY; }

private:
    MouseEventType _mouseEventType;
    int _mouseButton = 0;
    float _x = 0, _y = 0, _scrollX = 0, _scrollY = 0;
};

class EventFocus : public Event {
public:
    EventFocus(ui::Widget* losing, ui::Widget* gaining) : Event(Type::FOCUS), _getFocus(gaining), _loseFocus(losing) {}
    ui::Widget* getWidgetGettingFocus() const { return _getFocus; }
    ui::Widget* getWidgetLosingFocus() const { return _loseFocus; }

private:
    ui::Widget *_getFocus, *_loseFocus;
};

class EventCustom : public Event {
public:
    explicit EventCustom(std::string eventName) : Event(Type::CUSTOM), _eventName(std::move(eventName)) {}
    const std::string& getEventName() const { return _eventName; }
    void* getUserData() const { return _userData; }
    void setUserData(void* userData) { _userData = userData; }

private:
    void* _userData = nullptr;
    std::string _eventName;
};

}
