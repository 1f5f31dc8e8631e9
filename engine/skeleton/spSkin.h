#pragma once

#include "engine/skeleton/spAttachment.h"

#include <map>

namespace sp {

/// One appearance of a skeleton. It contains the attachments of each slot, by their keys.
class spSkin {
public:
    explicit spSkin(std::string name) : name(std::move(name)) {}

    void addAttachment(int slotIndex, std::string key, spAttachment attachment);   // replaces one with the same key
    const spAttachment* getAttachment(int slotIndex, std::string_view key) const;
    /// Null if the attachment isn't from this skin.
    const std::string* findKey(int slotIndex, const spAttachment* attachment) const;

    std::string name;

private:
    std::map<int, std::map<std::string, spAttachment, std::less<>>> _attachments;   // by slot and key
};

}
