#pragma once

#include "engine/3d/core/Modules.h"
#include "engine/3d/resource/Resource.h"

namespace H3D {

/// Owns all resources and knows them by handle, and by type and name. It reads no files: its caller asks which
/// resources wait to be loaded and hands them their bytes.
class ResourceManager {
public:
    ResourceManager() = default;
    ResourceManager(const ResourceManager&) = delete;
    ~ResourceManager() { clear(); }

    /// The one that has this type and name already, or a new one. A user's call keeps it until `removeResource`.
    Resource* addResource(ResourceType type, const std::string& name, int flags, bool userCall);
    template<class T> T* add(const std::string& name, int flags = 0)
    {
        return static_cast<T*>(addResource(T::type, name, flags, false));
    }
    Resource* addNonExistingResource(Resource* resource, bool userCall);        // null when its name is taken
    Resource* cloneResource(const Resource& source, const std::string& name);   // for a user

    // Null when there is none, or one of another type.
    Resource* resolve(int handle) const;
    template<class T> T* resolve(int handle) const { return dynamic_cast<T*>(resolve(handle)); }
    Resource* findResource(ResourceType type, std::string_view name) const;
    template<class T> T* find(std::string_view name) const { return static_cast<T*>(findResource(T::type, name)); }
    Resource* queryUnloadedResource(int index) const;
    const std::vector<RefPtr<Resource>>& getResources() const { return _resources; }   // by handle; null where free

    int removeResource(Resource& resource);   // gives up a user's reference, and answers how many remain
    void releaseUnusedResources();
    void releaseIfUnused(const Resource* resource);   // it may be gone already
    void removeSceneResource();                       // all but the pipelines, whoever uses them
    void clear();

private:
    static bool isUnused(const Resource& resource);
    bool isTaken(std::string_view name) const;
    Resource* place(Resource* resource);
    template<class Condition> bool removeIf(Condition condition);

    std::vector<RefPtr<Resource>> _resources;
};

/// For a parameter that holds a resource: takes the one of the handle, or notes the error if it is no T.
template<class T> void assignResource(RefPtr<T>& parameter, int handle, const char* error)
{
    if (T* resource = Modules::resMan().resolve<T>(handle)) parameter = resource;
    else Modules::setError(error);
}

}
