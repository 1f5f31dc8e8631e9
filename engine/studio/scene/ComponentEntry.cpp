#include "engine/studio/scene/ComponentEntry.h"

#include "engine/file/FileUtils.h"

namespace ccs {

std::string ComponentEntry::getFilePath() const
{
    return cc::FileUtils::getInstance()->fullPathForFilename(file().text("path"));
}

std::string ComponentEntry::getSheetPath() const
{
    return cc::FileUtils::getInstance()->fullPathForFilename(file().text("plistFile"));
}

}
