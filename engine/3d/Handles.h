// Argument checks for the functions in H3D.h.
#pragma once

#include "engine/3d/resource/ResourceManager.h"
#include "engine/3d/scene/SceneManager.h"

#include <climits>

namespace H3D {

/// The resource with this handle, if it is a T. Otherwise null, and the message log names the function that was called.
template<class T = Resource> T* resourceOf(int handle, const char* function = __builtin_FUNCTION())
{
    T* resource = Modules::resMan().resolve<T>(handle);
    if (!resource) Modules::setError("Invalid resource handle in ", function);
    return resource;
}

template<class T = SceneNode> T* nodeOf(int handle, const char* function = __builtin_FUNCTION())
{
    T* node = dynamic_cast<T*>(Modules::sceneMan().resolve(handle));
    if (!node) Modules::setError("Invalid node handle in ", function);
    return node;
}

/// Returns `result` unchanged. If it is empty, null or false, writes the complaint to the message log.
template<class Result> Result checked(Result result, const char* complaint, const char* function = __builtin_FUNCTION())
{
    if (!result) Modules::setError(complaint, function);
    return result;
}

inline const char* orEmpty(const char* text) { return text ? text : ""; }
inline const char* orEmpty(const std::string* text) { return text ? text->c_str() : ""; }

template<class T> void store(T* result, const T& value)
{
    if (result) *result = value;
}

}
