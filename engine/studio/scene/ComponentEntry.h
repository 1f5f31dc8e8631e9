#pragma once

#include "engine/file/Json.h"

namespace ccs {

/// A component as a scene file describes it. Most name a file.
class ComponentEntry : public cc::Json {
public:
    enum class ResourceType { NONE = -1, FILE, SPRITE_FRAME };

    explicit ComponentEntry(const cc::Json& json) : Json(json) {}

    bool isValid() const { return hasText("classname"); }
    std::string getClassName() const { return text("classname"); }
    std::string getName() const { return text("name", getClassName()); }

    ResourceType getResourceType() const { return ResourceType(file().integer("resourceType", -1)); }
    bool namesFile() const { return getResourceType() == ResourceType::FILE && file().hasText("path"); }
    std::string getFilePath() const;    // in full, like the next one
    std::string getSheetPath() const;   // where the sprite frame is
    std::string getFrameName() const { return file().text("path"); }

private:
    Json file() const { return at("fileData"); }
};

}
