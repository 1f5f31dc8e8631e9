#include "engine/builder/ScriptLists.h"

namespace ccb {

using namespace cc;

void NodeList::add(Node* node, const Node* root)
{
    if (!node) return;
    _nodes.emplace_back(node);
    if (node != root) _kept.pushBack(node);
}

void NodeList::append(const NodeList& more)
{
    _nodes.insert(_nodes.end(), more._nodes.begin(), more._nodes.end());
    _kept.pushBack(more._kept);
}

Vector<Node*> NodeList::getLiving() const
{
    Vector<Node*> living;
    for (const WeakPtr<Node>& node : _nodes)
        if (node.get()) living.pushBack(node.get());
    return living;
}

void ScriptLists::append(const ScriptLists& more)
{
    for (const auto list :
        {&ScriptLists::outletNames, &ScriptLists::callbackNames, &ScriptLists::callbackControlEvents})
        (this->*list).insert((this->*list).end(), (more.*list).begin(), (more.*list).end());
    outletNodes.append(more.outletNodes);
    callbackNodes.append(more.callbackNodes);
}

}
