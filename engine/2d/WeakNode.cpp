#include "engine/2d/WeakNode.h"

#include <unordered_map>

namespace cc {

namespace {

/// Kept beside the nodes, since few of them are ever watched. Never destroyed: nodes may die until the process ends.
auto& watchedNodes()
{
    static auto* nodes = new std::unordered_map<const Node*, std::shared_ptr<Node*>>;
    return *nodes;
}

}

WeakNode::WeakNode(Node* node)
{
    if (!node) return;
    auto& shared = watchedNodes()[node];
    if (!shared) shared = std::make_shared<Node*>(node);
    _node = shared;
}

void WeakNode::forget(const Node* dying)
{
    if (auto entry = watchedNodes().extract(dying)) *entry.mapped() = nullptr;
}

}
