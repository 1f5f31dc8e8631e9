#pragma once

#include "engine/scene/node/Component.h"

#include <map>

namespace cc {

/// The components of a node. Their names are unique.
class ComponentContainer {
public:
    explicit ComponentContainer(Node* owner) : _owner(owner) {}

    Component* get(const std::string& name) const;   // null when there is none
    bool add(Component* component);
    bool remove(const std::string& name);
    void removeAll();   // also unschedules the node's update
    void visit(float delta);
    bool isEmpty() const { return _components.empty(); }

private:
    std::map<std::string, RefPtr<Component>> _components;   // by the names that they had when they were added
    Node* _owner;
};

}
