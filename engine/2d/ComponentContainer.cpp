#include "engine/2d/ComponentContainer.h"

#include "engine/2d/Node.h"

namespace cc {

Component* ComponentContainer::get(const std::string& name) const
{
    for (Component* component : _components)
        if (component->getName() == name) return component;
    return nullptr;
}

bool ComponentContainer::add(Component* component)
{
    if (!component || get(component->getName())) return false;
    component->setOwner(_owner);
    _components.pushBack(component);
    component->onEnter();
    return true;
}

bool ComponentContainer::remove(const std::string& name)
{
    RefPtr<Component> component = get(name);
    if (!component) return false;
    _components.eraseObject(component);
    component->onExit();
    component->setOwner(nullptr);
    return true;
}

void ComponentContainer::removeAll()
{
    if (isEmpty()) return;
    for (Component* component : std::exchange(_components, {})) {
        component->onExit();
        component->setOwner(nullptr);
    }
    _owner->unscheduleUpdate();
}

void ComponentContainer::visit(float delta)
{
    for (Component* component : Vector<Component*>(_components))   // they may remove one another
        if (component->getOwner() == _owner) component->update(delta);
}

}
