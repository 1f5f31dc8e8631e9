// Reads JSON files for the sandbox. They may have any content, also damaged.
#pragma once

#include <rapidjson/document.h>

#include <string_view>

namespace platform {

inline rapidjson::Document parseJson(std::string_view text)
{
    rapidjson::Document document;
    document.Parse<rapidjson::kParseIterativeFlag>(text.data(), text.size());
    return document;
}

/// Returns a JSON null if there is no such member.
inline const rapidjson::Value& member(const rapidjson::Value& object, std::string_view name)
{
    static const rapidjson::Value none;
    if (!object.IsObject()) return none;
    const auto found = object.FindMember(rapidjson::Value(rapidjson::StringRef(name.data(), name.size())));
    return found == object.MemberEnd() ? none : found->value;
}

}
