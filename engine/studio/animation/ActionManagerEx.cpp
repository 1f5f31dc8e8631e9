#include "engine/studio/animation/ActionManagerEx.h"

namespace ccs {

using namespace cc;

void ActionManagerEx::initWithDictionary(const std::string& fileName, Json animation, ui::Widget* root)
{
    Animations animations;
    for (Json entry : animation.list("actionlist")) {
        auto* object = autoreleased<ActionObject>();
        object->initWithDictionary(entry, root);
        animations.pushBack(object);
    }
    Loads& loads = _loadsByName[fileName.substr(fileName.rfind('/') + 1)];
    loads.push_back(std::move(animations));
    dropAbandoned(loads);
}

ActionObject* ActionManagerEx::getActionByName(const std::string& jsonName, const std::string& actionName)
{
    const auto found = _loadsByName.find(jsonName);
    if (found == _loadsByName.end()) return nullptr;
    dropAbandoned(found->second);
    for (ActionObject* object : found->second.front())
        if (object->getName() == actionName) return object;
    return nullptr;
}

ActionObject* ActionManagerEx::playActionByName(const std::string& jsonName, const std::string& actionName)
{
    ActionObject* object = getActionByName(jsonName, actionName);
    if (object) object->play();
    return object;
}

ActionObject* ActionManagerEx::playActionByName(
    const std::string& jsonName, const std::string& actionName, CallFunc* callback)
{
    ActionObject* object = getActionByName(jsonName, actionName);
    if (object) object->play(callback);
    return object;
}

void ActionManagerEx::releaseActionsByJsonName(const std::string& jsonName)
{
    const auto released = _loadsByName.extract(jsonName);
    if (!released) return;
    for (const Animations& animations : released.mapped())
        for (ActionObject* object : animations) object->stop();
}

void ActionManagerEx::releaseActions() { _loadsByName.clear(); }

/// Forgets the loads that have nothing left to move, but for the newest.
void ActionManagerEx::dropAbandoned(Loads& loads)
{
    const auto isAbandoned = [](const Animations& all) { return std::ranges::none_of(all, &ActionObject::hasWidgets); };
    const auto newest = loads.end() - 1;
    loads.erase(std::remove_if(loads.begin(), newest, isAbandoned), newest);
}

}
