#include "engine/2d/WeakNode.h"

#include "engine/2d/Node.h"

namespace cc {

namespace {

/// By their object numbers. Few nodes are pointed to in this way, so the others pay no field for it.
std::unordered_map<unsigned, Node*>& livingNodes()
{
    static auto* nodes = new std::unordered_map<unsigned, Node*>;   // never freed: nodes may die as the program ends
    return *nodes;
}

}

WeakNode::WeakNode(Node* node)
{
    if (!node) return;
    _objectID = node->getObjectID();
    livingNodes()[_objectID] = node;
}

Node* WeakNode::get() const
{
    const auto found = livingNodes().find(_objectID);
    return found != livingNodes().end() && found->second->getReferenceCount() > 0 ? found->second : nullptr;
}

void WeakNode::forget(const Node& node) { livingNodes().erase(node.getObjectID()); }

}
