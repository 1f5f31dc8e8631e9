#include "engine/studio/animation/ActionManagerEx.h"

#include "engine/base/Complaint.h"
#include "engine/ui/Widget.h"

namespace ccs {

using namespace cc;

namespace {

/// Collects all widgets by their action tags. If two have the same tag, animations use the first one in the tree.
void list(ui::Widget* root, ActionNode::WidgetsByTag& widgets)
{
    if (!root) return;
    widgets.try_emplace(root->getActionTag(), root);
    for (Node* child : root->getChildren()) list(dynamic_cast<ui::Widget*>(child), widgets);
}

void complainOfMissing(const std::string& jsonName, const std::string& actionName)
{
    complain("no loaded layout " + jsonName + " has an animation " + actionName);
}

bool isAbandoned(const Vector<ActionObject*>& animations)
{
    return std::ranges::none_of(animations, &ActionObject::hasWidgets);
}

}

void ActionManagerEx::initWithDictionary(const std::string& fileName, Json animation, ui::Widget* root)
{
    Animations animations;
    ActionNode::WidgetsByTag widgets;
    if (!animation.list("actionlist").empty()) list(root, widgets);
    for (Json entry : animation.list("actionlist")) {
        auto* object = autoreleased<ActionObject>();
        object->initWithDictionary(entry, widgets);
        animations.pushBack(object);
    }
    _loadsByName[fileName.substr(fileName.rfind('/') + 1)].add(std::move(animations));
}

ActionObject* ActionManagerEx::getActionByName(const std::string& jsonName, const std::string& actionName)
{
    const auto found = _loadsByName.find(jsonName);
    if (found == _loadsByName.end()) return nullptr;
    for (ActionObject* object : found->second.getCurrent())
        if (object->getName() == actionName) return object;
    return nullptr;
}

ActionObject* ActionManagerEx::playActionByName(const std::string& jsonName, const std::string& actionName)
{
    ActionObject* object = getActionByName(jsonName, actionName);
    if (object) object->play();
    else complainOfMissing(jsonName, actionName);
    return object;
}

ActionObject* ActionManagerEx::playActionByName(
    const std::string& jsonName, const std::string& actionName, CallFunc* callback)
{
    ActionObject* object = getActionByName(jsonName, actionName);
    if (object) object->play(callback);
    else complainOfMissing(jsonName, actionName);
    return object;
}

void ActionManagerEx::releaseActionsByJsonName(const std::string& jsonName)
{
    const auto released = _loadsByName.extract(jsonName);
    if (!released) return;
    for (const Animations& animations : released.mapped().all)
        for (ActionObject* object : animations) object->stop();
}

void ActionManagerEx::releaseActions() { _loadsByName.clear(); }

void ActionManagerEx::Loads::add(Animations animations)
{
    all.push_back(std::move(animations));
    if (all.size() <= limit) return;
    all.erase(std::remove_if(all.begin(), all.end() - 1, isAbandoned), all.end() - 1);
    limit = std::max(limit, 2 * all.size());
}

/// The oldest load that still has widgets, otherwise the newest.
const ActionManagerEx::Animations& ActionManagerEx::Loads::getCurrent()
{
    while (all.size() > 1 && isAbandoned(all.front())) all.pop_front();
    return all.front();
}

}
