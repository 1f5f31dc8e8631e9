#pragma once

namespace cc {

class Node;

/// Points to a node without keeping it alive, and turns null when the node is destroyed.
class WeakNode {
public:
    WeakNode(Node* node = nullptr);
    Node* get() const;

private:
    friend class Node;
    static void forget(const Node& node);

    unsigned _objectID = 0;
};

}
