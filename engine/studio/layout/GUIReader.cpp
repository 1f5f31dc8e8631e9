#include "engine/studio/layout/GUIReader.h"

#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/studio/layout/WidgetPropertiesReader.h"
#include "engine/studio/layout/WidgetReader.h"

namespace ccs {

using namespace cc;

namespace {

constexpr int firstNewerVersion = 250;

}

GUIReader::GUIReader() { WidgetReader::registerAll(); }

ui::Widget* GUIReader::widgetFromJsonFile(const std::string& fileName)
{
    const std::string path = FileUtils::getInstance()->fullPathForFilename(fileName);
    _filePath = StringUtils::folderOf(path);
    // Widget readers ask the current instance, but a script may have kept an earlier one.
    getInstance()->_filePath = _filePath;

    const JsonDocument document = readJson(path);
    if (getVersionInteger(document.text("version")) >= firstNewerVersion)
        return WidgetPropertiesReader0300(_filePath).createWidget(document, fileName);
    return WidgetPropertiesReader0250(_filePath).createWidget(document, fileName);
}

int GUIReader::getVersionInteger(const std::string& version) const
{
    if (version.size() <= 6) return 0;
    double number = 0;
    std::string rest = version;
    for (int part = 0; part < 4; ++part) {
        number = number * 10 + double(std::strtol(rest.c_str(), nullptr, 10));
        if (const auto dot = rest.find('.'); dot != rest.npos) rest.erase(0, dot + 1);
        else if (!rest.empty()) rest.pop_back();   // a missing part is the previous one without its last digit
    }
    return int(std::clamp<double>(number, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

Size GUIReader::getFileDesignSize(const std::string& fileName) const
{
    const auto found = _designSizes.find(fileName);
    return found == _designSizes.end() ? Size::ZERO : found->second;
}

void GUIReader::setParseCallBack(const std::string& className, ParseCallBack callback)
{
    _parseCallBacks[className] = std::move(callback);
}

GUIReader::ParseCallBack GUIReader::getParseCallBack(const std::string& className) const
{
    const auto found = _parseCallBacks.find(className);
    return found == _parseCallBacks.end() ? nullptr : found->second;
}

}
