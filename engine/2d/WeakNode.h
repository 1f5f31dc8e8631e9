#pragma once

#include <memory>

namespace cc {

class Node;

/// Points to a node without keeping it alive, and turns null when it dies. It is for what a node owns and what still has
/// to find that node, or its children.
class WeakNode {
public:
    WeakNode(Node* node = nullptr);
    Node* get() const { return _node ? *_node : nullptr; }

private:
    friend class Node;
    static void forget(const Node* dying);

    std::shared_ptr<Node*> _node;   // one for all that point to it
};

}
