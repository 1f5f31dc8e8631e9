#include "engine/scene/node/ComponentContainer.h"

#include "engine/scene/node/Node.h"

namespace cc {

Component* ComponentContainer::get(const std::string& name) const
{
    const auto entry = _components.find(name);
    return entry == _components.end() ? nullptr : entry->second.get();
}

bool ComponentContainer::add(Component* component)
{
    if (!component || !_components.emplace(component->getName(), component).second) return false;
    component->setOwner(_owner);
    component->onEnter();
    return true;
}

bool ComponentContainer::remove(const std::string& name)
{
    RefPtr<Component> component = get(name);
    if (!component) return false;
    _components.erase(name);
    component->onExit();
    component->setOwner(nullptr);
    return true;
}

void ComponentContainer::removeAll()
{
    if (isEmpty()) return;
    for (const auto& [name, component] : std::exchange(_components, {})) {
        component->onExit();
        component->setOwner(nullptr);
    }
    _owner->unscheduleUpdate();
}

void ComponentContainer::visit(float delta)
{
    // An update may remove any component, so find the next one by the name of the last.
    for (auto entry = _components.begin(); entry != _components.end();) {
        const auto [name, component] = *entry;
        component->update(delta);
        entry = _components.upper_bound(name);
    }
}

}
