#pragma once

#include "engine/3d/core/Modules.h"
#include "engine/3d/resource/Resource.h"

namespace H3D {

/// Owns all resources, and finds them by handle, or by type and name. It reads no files: the caller asks for the
/// resources that aren't loaded yet, and passes the content of their files.
class ResourceManager {
public:
    ResourceManager() = default;
    ResourceManager(const ResourceManager&) = delete;
    ~ResourceManager() { clear(); }

    /// Returns the resource with this type and name, or creates it. If a script calls (`userCall`), the resource is
    /// kept until `removeResource`.
    Resource* addResource(ResourceType type, const std::string& name, int flags, bool userCall);
    template<class T> T* add(const std::string& name, int flags = 0)
    {
        return static_cast<T*>(addResource(T::type, name, flags, false));
    }
    Resource* addNonExistingResource(Resource* resource, bool userCall);        // null if the name is taken
    Resource* cloneResource(const Resource& source, const std::string& name);   // kept until `removeResource`

    // These return null if there is no such resource, or if it has another type.
    Resource* resolve(int handle) const;
    template<class T> T* resolve(int handle) const { return dynamic_cast<T*>(resolve(handle)); }
    Resource* findResource(ResourceType type, std::string_view name) const;
    template<class T> T* find(std::string_view name) const { return static_cast<T*>(findResource(T::type, name)); }
    Resource* queryUnloadedResource(int index) const;
    const std::vector<RefPtr<Resource>>& getResources() const { return _resources; }   // by handle; null where free

    int removeResource(Resource& resource);   // releases one script's reference, and returns how many remain
    void releaseUnusedResources();
    void releaseIfUnused(const Resource* resource);   // the resource may have been destroyed already
    void removeSceneResource();                       // all except pipelines, even if they are in use
    void clear();

private:
    static bool isUnused(const Resource& resource);
    bool isTaken(std::string_view name) const;
    Resource* assignHandle(Resource* resource);
    template<class Condition> bool removeIf(Condition condition);

    std::vector<RefPtr<Resource>> _resources;
};

/// Sets a parameter to the resource with this handle. If that is no T, logs the error instead.
template<class T> void assignResource(RefPtr<T>& parameter, int handle, const char* error)
{
    if (T* resource = Modules::resMan().resolve<T>(handle)) parameter = resource;
    else Modules::setError(error);
}

}
