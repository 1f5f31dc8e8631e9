#include "engine/file/FileUtils.h"
#include "engine/file/UserDefault.h"
#include "script/api/api.h"
#include "script/host/values.h"

namespace script {

using namespace cc;
using std::string;

/// Returns the text of a file up to its first zero byte. Use io.open(path, 'rb') for binary files.
static string readText(const FileUtils& self, const string& filename)
{
    string text = self.getStringFromFile(filename);
    if (text.empty() && !self.isFileExist(filename)) warn(filename + ": there is no such file");
    return text;
}

const Classes files = {
    CLASS(FileUtils, void,
        PLAIN(getInstance, destroyInstance, fullPathForFilename, fullPathFromRelativeFile, fullPathForFilenameInAsset,
            getDefaultResRootPath, getWritablePath, isFileExist, isAbsolutePath, purgeCachedEntries, getSearchPaths,
            setSearchPaths, addSearchPath, getSearchResolutionsOrder, setSearchResolutionsOrder,
            addSearchResolutionsOrder, setFilenameLookupDictionary, setPopupNotify, isPopupNotify, getValueMapFromFile,
            getValueVectorFromFile, writeToFile, copyFileInAsset),
        {"getStringFromFile", calls<readText>},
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
