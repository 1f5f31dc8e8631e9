#pragma once

#include "engine/skeleton/spAttachment.h"

#include <map>

namespace sp {

/// One look of a skeleton: what each slot shows when an animation asks for an attachment by its key.
class spSkin {
public:
    explicit spSkin(std::string name) : name(std::move(name)) {}

    void addAttachment(int slotIndex, std::string key, spAttachment attachment);   // replaces another
    const spAttachment* getAttachment(int slotIndex, std::string_view key) const;
    const std::string* findKey(int slotIndex, const spAttachment* attachment) const;   // null when it isn't this skin's

    std::string name;

private:
    std::map<int, std::map<std::string, spAttachment, std::less<>>> _attachments;   // by slot and key
};

}
