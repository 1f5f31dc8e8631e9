#include "engine/3d/resource/Resource.h"

#include "engine/3d/core/Modules.h"

namespace H3D {

bool Resource::load(std::string_view data)
{
    if (_loaded) return false;
    if (data.empty()) {
        Modules::log().write(LogMessage::Warning, "Resource '%s' of type %i: No data loaded (file not found?)",
            _name.c_str(), int(_type));
        excludeFromQueries();
        return false;
    }
    _loaded = true;
    ++_revision;
    return parse(data);
}

void Resource::unload()
{
    initDefault();
    _loaded = false;
    ++_revision;
}

RefPtr<Resource> Resource::clone() const
{
    Modules::log().write(LogMessage::DebugInfo, "Resource cloning not implemented for type %i", int(_type));
    return nullptr;
}

std::span<std::byte> Resource::mapStream(int, int, int, bool, bool)
{
    Modules::setError("Invalid operation in h3dMapResStream");
    return {};
}

void Resource::unmapStream() { Modules::setError("Invalid operation by h3dUnmapResStream"); }

int Resource::findElem(int elem, int param, std::string_view value) const
{
    const auto count = getElemCount(elem);
    if (!count) Modules::setError("Invalid elem in h3dGetResElemCount");
    for (int i = 0; i < count.value_or(0); ++i) {
        const std::string* text = getElemParamStr({elem, i, param});
        if (!text) Modules::setError("Invalid elem or param in h3dGetResParamStr");
        if (text ? *text == value : value.empty()) return i;
    }
    return -1;
}

Resource::Resource(ResourceType type, const char* typeName, std::string name, int flags)
    : _type(type), _typeName(typeName), _name(std::move(name)), _flags(flags), _noQuery(flags & NoQuery)
{}

bool Resource::raiseError(const std::string& message)
{
    Modules::log().write(LogMessage::Error, "%s resource '%s': %s", _typeName, _name.c_str(), message.c_str());
    initDefault();
    return false;
}

}
