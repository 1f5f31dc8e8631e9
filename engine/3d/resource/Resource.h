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

/// Names one value inside a resource, as scripts do: "uniform, the third, its value, component 0".
struct ElemParam {
    int elem, index, param, component = 0;

    bool is(int wantedElem, int wantedParam) const { return elem == wantedElem && param == wantedParam; }
    /// The entry of the list that is meant, if it is this element and this parameter.
    template<class List> auto* in(List& list, int wantedElem, int wantedParam) const
    {
        return is(wantedElem, wantedParam) && unsigned(index) < list.size() ? &list[index] : nullptr;
    }
};

/// Base of all that comes from a file. It is added by name first and loaded later; until then, and after a failure, it
/// has a default content that does no harm.
class Resource : public cc::Ref {
public:
    enum Flag { NoQuery = 1, NoTexMipmaps = 4, TexCubemap = 8, TexRenderable = 0x20, TexSRGB = 0x40 };

    bool load(std::string_view data);   // false for one that is loaded already, and for damaged data
    void unload();
    virtual RefPtr<Resource> clone() const;   // null for the types that can't be copied

    ResourceType getType() const { return _type; }
    const std::string& getName() const { return _name; }
    int getHandle() const { return _handle; }   // 0 once the manager has let it go
    int getFlags() const { return _flags; }
    bool isLoaded() const { return _loaded; }
    bool isWaiting() const { return !_loaded && !_noQuery; }
    unsigned getRevision() const { return _revision; }   // changes with the content

    // Nothing or false for what the resource does not have.
    virtual std::optional<int> getElemCount(int /*elem*/) const { return {}; }
    virtual std::optional<int> getElemParamI(const ElemParam&) const { return {}; }
    virtual bool setElemParamI(const ElemParam&, int) { return false; }
    virtual std::optional<float> getElemParamF(const ElemParam&) const { return {}; }
    virtual bool setElemParamF(const ElemParam&, float) { return false; }
    virtual const std::string* getElemParamStr(const ElemParam&) const { return nullptr; }
    virtual bool setElemParamStr(const ElemParam&, const char*) { return false; }
    /// The memory of a stream, to be changed until `unmapStream` sends it to the GPU. Empty, with a message in the log, for
    /// a stream that it does not have or that can't be had now.
    virtual std::span<std::byte> mapStream(int elem, int elemIdx, int stream, bool read, bool write);
    virtual void unmapStream();
    int findElem(int elem, int param, std::string_view value) const;   // its index, or -1

protected:
    Resource(ResourceType type, const char* typeName, std::string name, int flags);

    virtual bool parse(std::string_view data) = 0;
    virtual void initDefault() = 0;   // drops the content, and with it the references to other resources

    bool raiseError(const std::string& message);   // back to the default content; answers false
    void markLoaded() { _loaded = true; }
    void dontAskAgain() { _loaded = false, _noQuery = true; }

private:
    friend class ResourceManager;

    ResourceType _type;
    const char* _typeName;
    std::string _name;
    int _flags;
    int _handle = 0;
    int _userRefCount = 0;   // of the handles that callers hold; the engine's own references are counted by Ref
    unsigned _revision = 0;
    bool _loaded = false;
    bool _noQuery;
};

inline int handleOf(const Resource* resource) { return resource ? resource->getHandle() : 0; }

}
