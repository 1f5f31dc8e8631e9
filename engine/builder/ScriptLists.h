#pragma once

#include "engine/2d/node/Node.h"
#include "engine/base/Value.h"
#include "engine/base/WeakPtr.h"

namespace ccb {

/// Nodes, in an order that belongs to a list of names. It keeps them alive, but for the root of their scene, which may own
/// the list.
class NodeList {
public:
    void add(cc::Node* node, const cc::Node* root);
    void append(const NodeList& more);
    cc::Vector<cc::Node*> getLiving() const;

private:
    std::vector<cc::WeakPtr<cc::Node>> _nodes;
    cc::Vector<cc::Node*> _kept;
};

/// What a scene that scripts control has for one of them: its named nodes, and those that call back, each with the name of
/// a function and the events to hear of.
struct ScriptLists {
    cc::ValueVector outletNames, callbackNames, callbackControlEvents;
    NodeList outletNodes, callbackNodes;

    void append(const ScriptLists& more);
};

}
