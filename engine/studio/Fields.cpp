#include "engine/studio/Fields.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"

namespace ccs {

bool readJson(const std::string& fileName, rapidjson::Document& document)
{
    document = rapidjson::Document();   // a document never gives back the memory of what it held before
    const cc::Data file = cc::FileUtils::getInstance()->getDataFromFile(fileName);
    if (!file.isNull()) return cc::parseJson(document, file.text(), fileName);
    cc::log("%s: can't be read", fileName.c_str());
    return false;
}

}
