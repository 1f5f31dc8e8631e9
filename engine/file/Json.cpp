#include "engine/file/Json.h"

#include "engine/base/Log.h"

#include <rapidjson/error/en.h>

#include <algorithm>

namespace cc {

namespace {

bool nestsDeeperThan(const rapidjson::Value& value, int depth)
{
    if (!value.IsArray() && !value.IsObject()) return false;
    if (depth == 0) return true;
    const auto isTooDeep = [depth](const rapidjson::Value& inner) { return nestsDeeperThan(inner, depth - 1); };
    if (value.IsArray()) return std::any_of(value.Begin(), value.End(), isTooDeep);
    for (auto& member : value.GetObject())
        if (isTooDeep(member.value)) return true;
    return false;
}

}

bool parseJson(rapidjson::Document& document, std::string_view json, const std::string& name)
{
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (json.starts_with(byteOrderMark)) json.remove_prefix(byteOrderMark.size());

    // Decrypted files may end in padding.
    document.Parse<rapidjson::kParseIterativeFlag | rapidjson::kParseStopWhenDoneFlag>(json.data(), json.size());
    if (document.HasParseError())
        log("%s, byte %zu: %s", name.c_str(), document.GetErrorOffset(), GetParseError_En(document.GetParseError()));
    else if (nestsDeeperThan(document, maxJsonDepth)) log("%s: nested too deeply", name.c_str());
    else return true;
    document.SetNull();
    return false;
}

}
