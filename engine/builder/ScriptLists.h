#pragma once

#include "engine/base/Value.h"
#include "engine/base/WeakPtr.h"
#include "engine/scene/node/Node.h"

namespace ccb {

/// Nodes in the order of a list of names. It retains all nodes except the root of their scene, because that may own the
/// list.
class NodeList {
public:
    void add(cc::Node* node, const cc::Node* root);
    void append(const NodeList& more);
    cc::Vector<cc::Node*> getLiving() const;

private:
    std::vector<cc::WeakPtr<cc::Node>> _nodes;
    cc::Vector<cc::Node*> _kept;
};

/// The named nodes and callbacks of a scene, for the script that controls it. A callback consists of a node, the name
/// of a function, and the control events that call it.
struct ScriptLists {
    cc::ValueVector outletNames, callbackNames, callbackControlEvents;
    NodeList outletNodes, callbackNodes;

    void append(const ScriptLists& more);
};

}
