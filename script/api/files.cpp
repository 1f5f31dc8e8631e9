#include "engine/file/FileUtils.h"
#include "engine/file/UserDefault.h"
#include "script/api/api.h"
#include "script/host/values.h"

namespace script {

using namespace cc;
using std::string;

const Classes files = {
    CLASS(FileUtils, void,
        PLAIN(getInstance, destroyInstance, fullPathForFilename, fullPathFromRelativeFile, fullPathForFilenameInAsset,
            getDefaultResRootPath, getWritablePath, isFileExist, isAbsolutePath, purgeCachedEntries, getSearchPaths,
            setSearchPaths, addSearchPath, getSearchResolutionsOrder, setSearchResolutionsOrder,
            addSearchResolutionsOrder, setFilenameLookupDictionary, setPopupNotify, isPopupNotify, getStringFromFile,
            getValueMapFromFile, getValueVectorFromFile, writeToFile, copyFileInAsset),
        {"loadFilenameLookup", calls<&FileUtils::loadFilenameLookupDictionaryFromFile>}),

    CLASS(UserDefault, void,
        PLAIN(getInstance, destroyInstance, flush, getXMLFilePath, isXMLFileExist, setBoolForKey, setIntegerForKey,
            setFloatForKey, setDoubleForKey, setStringForKey),
        FN(getBoolForKey, with<string>, with<string, bool>),
        FN(getIntegerForKey, with<string>, with<string, std::int64_t>),
        FN(getFloatForKey, with<string>, with<string, float>), FN(getDoubleForKey, with<string>, with<string, double>),
        FN(getStringForKey, with<string>, with<string, string>)),
};

}
