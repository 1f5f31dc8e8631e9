#include "app/sharing/tessel/TLObject.h"

#include "app/sharing/tessel/TLAPIManager.h"
#include "engine/base/StringUtils.h"

namespace app {

platform::Dictionary TLObject::encodeToNSDict()
{
    platform::Dictionary dictionary;
    codeFields({.to = &dictionary});
    return dictionary;
}

void TLObject::decodeFromNSDict(const platform::Dictionary& dictionary) { codeFields({.from = &dictionary}); }

std::size_t TLObject::lengthOf(const Text& text)
{
    std::u16string units;
    if (text) cc::StringUtils::decodeUTF8(*text, units);
    return units.size();
}

bool TLObject::fail(const std::string& reason) const
{
    TLAPIManager::sharedManager().log(reason, this);
    return false;
}

bool TLObject::checkLength(const std::string& label, std::size_t length, std::size_t limit) const
{
    return length <= limit || fail(label + std::to_string(length) + " > " + std::to_string(limit));
}

std::string TLObject::describe(std::initializer_list<std::pair<const char*, Text>> fields)
{
    std::string text;
    for (auto& [name, value] : fields)
        text.append(text.empty() ? "{" : ",").append(name).append(":").append(value.value_or("nil"));
    return text + '}';
}

}
