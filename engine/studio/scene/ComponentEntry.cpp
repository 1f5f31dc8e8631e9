#include "engine/studio/scene/ComponentEntry.h"

#include "engine/file/FileUtils.h"

namespace ccs {

namespace {

const Json nothing;

}

ComponentEntry::ComponentEntry(const void* json) : Fields(json ? *static_cast<const Json*>(json) : nothing) {}

std::string ComponentEntry::getFilePath() const
{
    return cc::FileUtils::getInstance()->fullPathForFilename(object("fileData").text("path"));
}

std::string ComponentEntry::getSheetPath() const
{
    return cc::FileUtils::getInstance()->fullPathForFilename(object("fileData").text("plistFile"));
}

}
