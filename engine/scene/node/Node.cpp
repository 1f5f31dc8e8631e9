#include "engine/scene/node/Node.h"

#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "engine/base/StringUtils.h"
#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/node/ComponentContainer.h"
#include "engine/scene/node/Scene.h"

namespace cc {

namespace {

/// Keeps a node alive while event handlers run, because these may remove it from its parent. Null if the node is
/// already being destroyed.
RefPtr<Node> hold(Node* node) { return node->getReferenceCount() > 0 ? node : nullptr; }

}

std::int64_t Node::s_globalOrderOfArrival = 1;

Node* Node::create() { return createWithInit<Node>(); }

Node::Node()
{
    _actionManager = ActionManager::getInstance();
    _scheduler = Scheduler::getInstance();
    _eventDispatcher = EventDispatcher::getInstance();
    auto* scripts = ScriptEngineManager::getInstance()->getScriptEngine();
    _scriptType = scripts ? scripts->getScriptType() : kScriptTypeNone;
}

Node::~Node()
{
    for (Node* child : _children) child->_parent = nullptr;
    Node::removeAllComponents();
    unscheduleUpdate();
    if (_physicsBody) s_updateBodies(*this, NodeChange::DESTROYED);
    // Both identify the node by its address, and a later node may get the same address.
    _scheduler->forget(this);
    EventDispatcher::forget(this);
}

std::string Node::getDescription() const { return StringUtils::format("<Node | Tag = %d", _tag); }

// ---- the tree

void Node::addChild(Node* child) { addChild(child, child ? child->_localZOrder : 0); }

void Node::addChild(Node* child, int localZOrder) { addChild(child, localZOrder, child ? child->_tag : INVALID_TAG); }

void Node::addChild(Node* child, int localZOrder, int tag) { attachChild(_children, child, localZOrder, tag); }

bool Node::attachChild(Vector<Node*>& list, Node* child, int localZOrder, int tag)
{
    const auto canTake = [&] { return child && !child->_leaving && !isWithin(child); };
    const RefPtr<Node> keepThis = hold(this), keepChild(child);   // the former parent may be the child's only owner
    if (canTake()) child->Node::removeFromParentAndCleanup(false);
    if (!canTake()) {   // checked again, because exit handlers may have changed the tree
        log("%s: can't take %s as a child", getDescription().c_str(),
            child ? child->getDescription().c_str() : "nothing");
        return false;
    }

    if (child->_parent) return false;   // a scroll view refuses to remove its inner container
    list.pushBack(child);
    _reorderChildDirty = true;
    child->_setLocalZOrder(localZOrder);
    child->setOrderOfArrival(s_globalOrderOfArrival++);
    child->_tag = tag;
    child->setParent(this);
    child->markTransformDirty();
    child->updateCascadeColor();
    child->updateCascadeOpacity();

    if (child->_holdsBodies) {
        markHoldingBodies();
        s_updateBodies(*child, NodeChange::ADDED);
    }
    if (_running) child->onEnter();
    if (child->_running && _isTransitionFinished && !child->_isTransitionFinished) child->onEnterTransitionDidFinish();
    return child->_parent == this;
}

Node* Node::getChildByTag(int tag) const
{
    for (Node* child : _children)
        if (child->_tag == tag) return child;
    return nullptr;
}

void Node::setParent(Node* parent)
{
    if (_parent) --_parent->_timesParent;
    _parent = parent;
    if (_parent) ++_parent->_timesParent;
}

void Node::removeFromParentAndCleanup(bool cleanup)
{
    if (!_parent) return;
    const auto keep = hold(_parent);
    _parent->removeChild(this, cleanup);
}

void Node::removeChild(Node* child, bool cleanup) { detachChild(_children, child, cleanup); }

void Node::detachChild(Vector<Node*>& list, Node* child, bool cleanup)
{
    auto index = list.getIndex(child);
    if (index < 0 || child->_parent != this || child->_leaving) return;
    RefPtr<Node> keep(child);
    child->leave(cleanup);
    if (index >= list.size() || list[index] != child) index = list.getIndex(child);   // handlers have changed the list
    if (index >= 0) list.erase(index);
}

void Node::removeChildByTag(int tag, bool cleanup)
{
    if (Node* child = getChildByTag(tag)) removeChild(child, cleanup);
}

void Node::removeAllChildrenWithCleanup(bool cleanup) { detachAllChildren(_children, cleanup); }

void Node::detachAllChildren(Vector<Node*>& list, bool cleanup)
{
    for (Node* child : Vector<Node*>(list))
        if (child->_parent == this && !child->_leaving) child->leave(cleanup);
    // The list still holds the removed children. Keep only those that handlers have added meanwhile, each once.
    Vector<Node*> added;
    for (Node* child : list)
        if (child->_parent == this && !added.contains(child)) added.pushBack(child);
    list = std::move(added);
}

/// Exits, and gives up the parent. The parent still has to erase this node from its list of children.
void Node::leave(bool cleanup)
{
    _leaving = true;   // stops handlers from removing it a second time
    if (_running) {
        if (!_isExitStarted) onExitTransitionDidStart();
        onExit();
    }
    if (_holdsBodies) s_updateBodies(*this, NodeChange::REMOVED);
    if (cleanup) this->cleanup();
    setParent(nullptr);
    _leaving = false;
}

void Node::forEachChild(const std::function<void(Node*)>& function) const
{
    for (Node* child : _children) function(child);
}

/// A copy of the children for loops that call scripts, which may add and remove children.
Vector<Node*> Node::childrenNow() const
{
    Vector<Node*> children;
    forEachChild([&](Node* child) { children.pushBack(child); });
    return children;
}

void Node::markHoldingBodies()
{
    for (Node* node = this; node && !node->_holdsBodies; node = node->_parent) node->_holdsBodies = true;
}

bool Node::isWithin(const Node* other) const
{
    const Node* node = this;
    if (other && other->_timesParent > 0)   // saves the search if `other` has no children
        while (node && node != other) node = node->_parent;
    return node == other;
}

Scene* Node::getScene() { return _parent ? _parent->getScene() : nullptr; }

// ---- drawing order

bool nodeComparisonLess(const Node* a, const Node* b)
{
    if (a->_localZOrder != b->_localZOrder) return a->_localZOrder < b->_localZOrder;
    return a->_orderOfArrival < b->_orderOfArrival;
}

void Node::sortByZOrder(Vector<Node*>& list)
{
    // Usually the list is sorted already. Then skip std::stable_sort, because it allocates memory.
    if (std::is_sorted(list.begin(), list.end(), nodeComparisonLess)) return;
    list.reorder([](auto& nodes) { std::stable_sort(nodes.begin(), nodes.end(), nodeComparisonLess); });
}

void Node::sortAllChildren()
{
    if (!_reorderChildDirty) return;
    sortByZOrder(_children);
    _reorderChildDirty = false;
}

bool Node::isDrawnBefore(const Node* a, const Node* b) const { return nodeComparisonLess(a, b); }

void Node::reorderChild(Node* child, int localZOrder)
{
    _reorderChildDirty = true;
    child->setOrderOfArrival(s_globalOrderOfArrival++);
    child->_setLocalZOrder(localZOrder);
    _eventDispatcher->setDirtyForNode(child);
}

void Node::setLocalZOrder(int localZOrder)
{
    if (localZOrder == _localZOrder) return;
    if (_parent) _parent->reorderChild(this, localZOrder);   // first, because the parent may compare with the old order
    _localZOrder = localZOrder;
}

void Node::setGlobalZOrder(float globalZOrder)
{
    if (globalZOrder == _globalZOrder) return;
    _globalZOrder = globalZOrder;
    _eventDispatcher->setDirtyForNode(this);
}

// ---- life cycle

/// Calls a life cycle function of all children that haven't got this event yet. Event handlers may remove and move any
/// node: the result is false if this node has got a newer event meanwhile.
template<class IsDue> bool Node::notifyChildren(void (Node::*event)(), IsDue isDue)
{
    const auto step = ++_lifeStep;
    for (Node* child : childrenNow())
        if (_lifeStep == step && child->_parent == this && isDue(*child)) (child->*event)();
    return _lifeStep == step;
}

void Node::onEnter()
{
    _isTransitionFinished = _isExitStarted = false;
    _running = true;   // first, so that children that a handler adds enter, too
    if (_physicsBody) s_updateBodies(*this, NodeChange::ENTERED);
    if (!notifyChildren(&Node::onEnter, [](const Node& child) { return !child._running; })) return;
    if (_eventDispatcher->enterAboveScenes(this)) {
        _scheduler->resumeTarget(this);
        _actionManager->resumeTarget(this);
    } else {
        resume();
    }
    sendNodeEvent(ScriptNodeAction::enter);
}

void Node::onEnterTransitionDidFinish()
{
    _isTransitionFinished = true;
    const auto isDue = [](const Node& child) { return child._running && !child._isTransitionFinished; };
    if (notifyChildren(&Node::onEnterTransitionDidFinish, isDue))
        sendNodeEvent(ScriptNodeAction::enterTransitionDidFinish);
}

void Node::onExitTransitionDidStart()
{
    _isExitStarted = true;
    const auto isDue = [](const Node& child) { return child._running && !child._isExitStarted; };
    if (notifyChildren(&Node::onExitTransitionDidStart, isDue)) sendNodeEvent(ScriptNodeAction::exitTransitionDidStart);
}

void Node::onExit()
{
    if (_eventDispatcher->exitAboveScenes(this)) {
        _scheduler->pauseTarget(this);
        _actionManager->pauseTarget(this);
    } else {
        pause();
    }
    _running = false;
    notifyChildren(&Node::onExit, [](const Node& child) { return child._running; });
    sendNodeEvent(ScriptNodeAction::exit);
}

void Node::cleanup()
{
    _actionManager->endActionsOf(this);
    unscheduleAllSelectors();
    sendNodeEvent(ScriptNodeAction::cleanup);
    for (Node* child : childrenNow())
        if (child->_parent == this) child->cleanup();
}

void Node::pause()
{
    // First, because a control that loses its touch may start an action.
    _eventDispatcher->pauseEventListenersForTarget(this);
    _scheduler->pauseTarget(this);
    _actionManager->pauseTarget(this);
}

void Node::resume()
{
    _scheduler->resumeTarget(this);
    _actionManager->resumeTarget(this);
    _eventDispatcher->resumeEventListenersForTarget(this);
}

void Node::sendNodeEvent(ScriptNodeAction action)
{
    if (_scriptID) sendScriptEvent(NodeScriptData{this, action});   // other nodes have no script handler
}

// ---- drawing

void Node::visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated)
{
    if (!_visible || _visiting) return;
    _visiting = true;
    const bool updated = parentTransformUpdated || _transformUpdated;
    if (updated) Mat4::multiply(parentTransform, getNodeToParentTransform(), &_modelViewTransform);
    _transformUpdated = false;

    visitContent(renderer, _modelViewTransform, updated);
    _visiting = false;
}

void Node::visit() { visit(Mat4(View::matrices.top(MATRIX_STACK_MODELVIEW))); }

void Node::visit(const Mat4& parentTransform)
{
    visit(Renderer::getInstance(), parentTransform, true);
    _transformUpdated = true;   // the scene's own visit must compute the matrix again
}

void Node::visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated)
{
    if (!_children.empty()) sortAllChildren();
    std::ptrdiff_t i = 0;
    for (; i < _children.size() && _children[i]->_localZOrder < 0; ++i)
        _children[i]->visit(renderer, transform, transformUpdated);
    draw(renderer, transform, transformUpdated);
    for (; i < _children.size(); ++i) _children[i]->visit(renderer, transform, transformUpdated);
}

void Node::draw(Renderer*, const Mat4&, bool) {}

void Node::draw() { draw(Renderer::getInstance(), _modelViewTransform, true); }

}
