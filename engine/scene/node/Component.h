#pragma once

#include "engine/base/Ref.h"

#include <string>

namespace cc {

class Json;
class Node;

/// A named piece of behaviour that is attached to a node.
class Component : public Ref {
public:
    static Component* create() { return createWithInit<Component>(); }
    virtual bool init() { return true; }

    virtual void onEnter() {}   // called when the component has been attached to a node
    virtual void onExit() {}
    virtual void update(float /*delta*/) {}
    virtual bool serialize(const Json&) { return true; }   // reads the component's settings from a scene file

    bool isEnabled() const { return _enabled; }   // only stored: disabled components are updated, too
    virtual void setEnabled(bool enabled) { _enabled = enabled; }
    const std::string& getName() const { return _name; }
    void setName(const std::string& name) { _name = name; }
    Node* getOwner() const { return _owner; }
    void setOwner(Node* owner) { _owner = owner; }

protected:
    Node* _owner = nullptr;
    std::string _name;
    bool _enabled = true;
};

}
