#pragma once

#include "engine/2d/node/Component.h"

#include <map>

namespace cc {

/// The components of one node, no two of the same name.
class ComponentContainer {
public:
    explicit ComponentContainer(Node* owner) : _owner(owner) {}

    Component* get(const std::string& name) const;   // null when there is none
    bool add(Component* component);
    bool remove(const std::string& name);
    void removeAll();   // ends the node's own update too
    void visit(float delta);
    bool isEmpty() const { return _components.empty(); }

private:
    std::map<std::string, RefPtr<Component>> _components;   // under the names that they had when they were added
    Node* _owner;
};

}
