#pragma once

#include "engine/studio/Fields.h"

namespace ccs {

/// A component as a scene file describes it. Most name a file.
class ComponentEntry : public Fields {
public:
    enum class ResourceType { NONE = -1, FILE, SPRITE_FRAME };

    explicit ComponentEntry(const void* json);   // what `serialize` is given: a Json, or null

    bool isValid() const { return hasText("classname"); }
    std::string getClassName() const { return text("classname"); }
    std::string getName() const { return hasText("name") ? text("name") : getClassName(); }

    ResourceType getResourceType() const { return ResourceType(object("fileData").integer("resourceType", -1)); }
    bool namesFile() const { return getResourceType() == ResourceType::FILE && object("fileData").hasText("path"); }
    std::string getFilePath() const;    // in full, like the next one
    std::string getSheetPath() const;   // where the sprite frame is
    std::string getFrameName() const { return object("fileData").text("path"); }
};

}
