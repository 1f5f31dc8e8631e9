#include "engine/3d/resource/ResourceManager.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/resource/AnimationResource.h"
#include "engine/3d/resource/GeometryResource.h"
#include "engine/3d/resource/ParticleEffectResource.h"
#include "engine/3d/resource/PipelineResource.h"
#include "engine/3d/resource/SceneGraphResource.h"

#include <algorithm>

namespace H3D {

namespace {

/// Null for an unknown type.
RefPtr<Resource> create(ResourceType type, const std::string& name, int flags)
{
    switch (type) {
    case ResourceType::SceneGraph: return cc::makeRef<SceneGraphResource>(name, flags);
    case ResourceType::Geometry: return cc::makeRef<GeometryResource>(name, flags);
    case ResourceType::Animation: return cc::makeRef<AnimationResource>(name, flags);
    case ResourceType::Material: return cc::makeRef<MaterialResource>(name, flags);
    case ResourceType::Code: return cc::makeRef<CodeResource>(name, flags);
    case ResourceType::Shader: return cc::makeRef<ShaderResource>(name, flags);
    case ResourceType::Texture: return cc::makeRef<TextureResource>(name, flags);
    case ResourceType::ParticleEffect: return cc::makeRef<ParticleEffectResource>(name, flags);
    case ResourceType::Pipeline: return cc::makeRef<PipelineResource>(name, flags);
    }
    return nullptr;
}

}

Resource* ResourceManager::addResource(ResourceType type, const std::string& name, int flags, bool userCall)
{
    if (name.empty()) {
        Modules::log().write(LogMessage::DebugInfo, "Invalid name for added resource of type %i", int(type));
        return nullptr;
    }
    Resource* resource = findResource(type, name);
    if (!resource) resource = assignHandle(create(type, name, flags));
    if (resource && userCall) ++resource->_userRefCount;
    return resource;
}

Resource* ResourceManager::addNonExistingResource(Resource* resource, bool userCall)
{
    if (resource->_name.empty() || isTaken(resource->_name)) return nullptr;
    resource->_userRefCount += userCall;
    return assignHandle(resource);
}

Resource* ResourceManager::cloneResource(const Resource& source, const std::string& name)
{
    if (isTaken(name)) {
        Modules::log().write(LogMessage::DebugInfo, "Name '%s' used for h3dCloneResource already exists", name.c_str());
        return nullptr;
    }
    Resource* copy = assignHandle(source.clone());
    if (!copy) return nullptr;
    copy->_name = name.empty() ? source._name + '|' + std::to_string(copy->_handle) : name;
    copy->_userRefCount = 1;
    return copy;
}

Resource* ResourceManager::resolve(int handle) const
{
    return unsigned(handle) - 1 < _resources.size() ? _resources[handle - 1].get() : nullptr;
}

Resource* ResourceManager::findResource(ResourceType type, std::string_view name) const
{
    for (Resource* resource : _resources)
        if (resource && resource->_type == type && resource->_name == name) return resource;
    return nullptr;
}

Resource* ResourceManager::queryUnloadedResource(int index) const
{
    int count = 0;
    for (Resource* resource : _resources)
        if (resource && resource->isWaiting() && count++ == index) return resource;
    return nullptr;
}

int ResourceManager::removeResource(Resource& resource)
{
    return resource._userRefCount = std::max(resource._userRefCount - 1, 0);
}

void ResourceManager::releaseUnusedResources()
{
    while (removeIf(isUnused)) {}   // resources that they referred to may be unused now
}

void ResourceManager::releaseIfUnused(const Resource* resource)
{
    removeIf([resource](const Resource& other) { return &other == resource && isUnused(other); });
}

void ResourceManager::removeSceneResource()
{
    removeIf([](const Resource& resource) { return resource._type != ResourceType::Pipeline; });
}

void ResourceManager::clear()
{
    removeIf([](const Resource&) { return true; });
}

bool ResourceManager::isUnused(const Resource& resource)
{
    if (resource._userRefCount > 0 || resource.getReferenceCount() > 1) return false;
    Modules::log().write(LogMessage::Info, "Removed resource '%s'", resource._name.c_str());
    return true;
}

bool ResourceManager::isTaken(std::string_view name) const
{
    return std::ranges::any_of(_resources, [&](Resource* resource) { return resource && resource->_name == name; });
}

/// Gives the resource the lowest free handle.
Resource* ResourceManager::assignHandle(Resource* resource)
{
    if (!resource) return nullptr;
    auto slot = std::ranges::find(_resources, nullptr, &RefPtr<Resource>::get);
    if (slot == _resources.end()) slot = _resources.emplace(slot);
    *slot = resource;
    resource->_handle = int(slot - _resources.begin()) + 1;
    return resource;
}

/// Unloads the resources first, which also breaks reference cycles. Remaining references then point to an empty
/// resource.
template<class Condition> bool ResourceManager::removeIf(Condition condition)
{
    std::vector<RefPtr<Resource>> removed;
    for (auto& slot : _resources)
        if (slot && condition(*slot)) removed.push_back(std::move(slot));
    for (Resource* resource : removed) {
        resource->unload();
        resource->_handle = 0;
    }
    return !removed.empty();
}

}
