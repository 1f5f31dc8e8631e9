#include "engine/studio/Fields.h"

#include "engine/file/FileUtils.h"

namespace ccs {

bool readJson(const std::string& fileName, rapidjson::Document& document)
{
    document = rapidjson::Document();   // a document never gives back the memory of what it held before
    const cc::Data file = cc::FileUtils::getInstance()->getDataFromFile(fileName);
    return !file.isNull() && cc::parseJson(document, file.text(), fileName);
}

}
