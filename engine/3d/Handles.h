// How the functions of H3D.h check what they are given.
#pragma once

#include "engine/3d/resource/ResourceManager.h"
#include "engine/3d/scene/SceneManager.h"

#include <climits>

namespace H3D {

/// What the handle names, if that is a T. Otherwise null, and the log names the function that was called.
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

/// Hands the answer of a resource or node on. If that is nothing, null or false, the log gets the complaint.
template<class Answer> Answer checked(Answer answer, const char* complaint, const char* function = __builtin_FUNCTION())
{
    if (!answer) Modules::setError(complaint, function);
    return answer;
}

inline const char* orEmpty(const char* text) { return text ? text : ""; }
inline const char* orEmpty(const std::string* text) { return text ? text->c_str() : ""; }

template<class T> void store(T* result, const T& value)
{
    if (result) *result = value;
}

}
