#pragma once

#include "engine/base/Ref.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace H3D {

using cc::RefPtr;

enum class ResourceType {
    SceneGraph = 1,
    Geometry,
    Animation,
    Material,
    Code,
    Shader,
    Texture,
    ParticleEffect,
    Pipeline
};

/// Identifies one value in a resource, as scripts do: "the third uniform, its value, component 0".
struct ElemParam {
    int elem, index, param, component = 0;

    bool is(int wantedElem, int wantedParam) const { return elem == wantedElem && param == wantedParam; }
    /// The entry `index` of the list, if this is the wanted element and parameter. Otherwise null.
    template<class List> auto* in(List& list, int wantedElem, int wantedParam) const
    {
        return is(wantedElem, wantedParam) && unsigned(index) < list.size() ? &list[index] : nullptr;
    }
};

/// Base of everything that is loaded from a file. A resource is added by name first, and loaded later. Until then, and
/// after a failure, it has a harmless default content.
class Resource : public cc::Ref {
public:
    enum Flag { NoQuery = 1, NoTexMipmaps = 4, TexCubemap = 8, TexRenderable = 0x20, TexSRGB = 0x40 };

    bool load(std::string_view data);   // false if it is loaded already, or if the data are damaged
    void unload();
    virtual RefPtr<Resource> clone() const;   // null for the types that can't be copied

    ResourceType getType() const { return _type; }
    const std::string& getName() const { return _name; }
    int getHandle() const { return _handle; }   // 0 after the manager has removed it
    int getFlags() const { return _flags; }
    bool isLoaded() const { return _loaded; }
    bool isWaiting() const { return !_loaded && !_noQuery; }
    unsigned getRevision() const { return _revision; }   // changes whenever the content changes

    // These return an empty value, null or false if the resource has no such element or parameter.
    virtual std::optional<int> getElemCount(int /*elem*/) const { return {}; }
    virtual std::optional<int> getElemParamI(const ElemParam&) const { return {}; }
    virtual bool setElemParamI(const ElemParam&, int) { return false; }
    virtual std::optional<float> getElemParamF(const ElemParam&) const { return {}; }
    virtual bool setElemParamF(const ElemParam&, float) { return false; }
    virtual const std::string* getElemParamStr(const ElemParam&) const { return nullptr; }
    virtual bool setElemParamStr(const ElemParam&, const char*) { return false; }
    /// The memory of a stream, for reading or for changes, which `unmapStream` uploads to the GPU. Empty, with a
    /// message in the log, if there is no such stream or if it isn't available now.
    virtual std::span<std::byte> mapStream(int elem, int elemIdx, int stream, bool read, bool write);
    virtual void unmapStream();
    int findElem(int elem, int param, std::string_view value) const;   // the index of the element, or -1

protected:
    Resource(ResourceType type, const char* typeName, std::string name, int flags);

    virtual bool parse(std::string_view data) = 0;
    virtual void initDefault() = 0;   // drops the content, and with it the references to other resources

    bool raiseError(const std::string& message);   // restores the default content and returns false
    void markLoaded() { _loaded = true; }
    void excludeFromQueries() { _loaded = false, _noQuery = true; }

private:
    friend class ResourceManager;

    ResourceType _type;
    const char* _typeName;
    std::string _name;
    int _flags;
    int _handle = 0;
    int _userRefCount = 0;   // handles that scripts hold; references within the engine are counted by Ref
    unsigned _revision = 0;
    bool _loaded = false;
    bool _noQuery;
};

inline int handleOf(const Resource* resource) { return resource ? resource->getHandle() : 0; }

}
