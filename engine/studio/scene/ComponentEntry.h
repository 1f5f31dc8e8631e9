#pragma once

#include "engine/file/Json.h"

namespace ccs {

/// The description of a component in a scene file. Most components refer to another file.
class ComponentEntry : public cc::Json {
public:
    enum class ResourceType { NONE = -1, FILE, SPRITE_FRAME };

    explicit ComponentEntry(const cc::Json& json) : Json(json) {}

    bool isValid() const { return hasText("classname"); }
    std::string getClassName() const { return text("classname"); }
    std::string getName() const { return text("name", getClassName()); }

    ResourceType getResourceType() const { return ResourceType(file().integer("resourceType", -1)); }
    bool namesFile() const { return getResourceType() == ResourceType::FILE && file().hasText("path"); }
    std::string getFilePath() const;    // a full path
    std::string getSheetPath() const;   // the full path of the sprite sheet that contains the frame
    std::string getFrameName() const { return file().text("path"); }

private:
    Json file() const { return at("fileData"); }
};

}
