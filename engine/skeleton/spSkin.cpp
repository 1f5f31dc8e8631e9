#include "engine/skeleton/spSkin.h"

namespace sp {

void spSkin::addAttachment(int slotIndex, std::string key, spAttachment attachment)
{
    _attachments[slotIndex].insert_or_assign(std::move(key), std::move(attachment));
}

const spAttachment* spSkin::getAttachment(int slotIndex, std::string_view key) const
{
    const auto slot = _attachments.find(slotIndex);
    if (slot == _attachments.end()) return nullptr;
    const auto entry = slot->second.find(key);
    return entry == slot->second.end() ? nullptr : &entry->second;
}

const std::string* spSkin::findKey(int slotIndex, const spAttachment* attachment) const
{
    const auto slot = _attachments.find(slotIndex);
    if (slot == _attachments.end()) return nullptr;
    for (auto& [key, own] : slot->second)
        if (&own == attachment) return &key;
    return nullptr;
}

}
