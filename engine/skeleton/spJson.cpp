#include "engine/skeleton/spJson.h"

#include <strings.h>

namespace sp {

Json Json::getItem(const char* key) const
{
    for (Json member : members())
        if (strcasecmp(member.name(), key) == 0) return member;
    return cc::Json();
}

std::optional<std::string> Json::getString(const char* key) const
{
    const Json item = getItem(key);
    if (!item.isText()) return {};
    return std::string(item.asText());
}

float Json::getFloat(const char* key, float missing) const
{
    const Json item = getItem(key);
    return item ? item.asNumber() : missing;
}

int Json::getInt(const char* key, int missing) const
{
    const Json item = getItem(key);
    if (!item) return missing;
    return item.asFlag() ? 1 : item.asInteger();
}

}
