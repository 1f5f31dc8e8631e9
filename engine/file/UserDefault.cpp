#include "engine/file/UserDefault.h"

#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/file/FileUtils.h"
#include "engine/file/Xml.h"
#include "platform/Platform.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <sstream>
#include <utility>

namespace cc {

namespace {

UserDefault* userDefault = nullptr;

/// This setting lists the keys that were moved out of the old file while the file itself could not be changed, such as
/// "score name ".
constexpr char leftOldFile[] = "UserDefault.xml";

platform::Storage& storage() { return platform::Platform::getInstance()->storage(); }

std::int64_t toWhole(const std::string& text) { return std::strtoll(text.c_str(), nullptr, 10); }
std::int64_t toWhole(double number)
{
    constexpr double limit = 0x1p53;   // a double can't hold every greater integer
    return std::isnan(number) ? 0 : std::int64_t(std::clamp(number, -limit, limit));
}

/// Converts a text like phones do: true if it begins with Y, T or a whole number other than 0.
bool isTrue(const std::string& text)
{
    const auto first = text.find_first_not_of(" \t");
    return first != text.npos && (std::string_view("YyTt").find(text[first]) != text.npos || toWhole(text) != 0);
}

/// The shortest text for a number. A whole number has all its digits.
std::string toText(auto number)
{
    char text[32];
    if constexpr (std::is_floating_point_v<decltype(number)>)
        if (number == double(toWhole(number))) return toText(toWhole(number));
    return {text, std::to_chars(text, std::end(text), +number).ptr};   // the plus converts a bool to 0 or 1
}

/// Converts a setting of any type to any other.
template<class To, class From> To convert(const From& value)
{
    if constexpr (std::is_same_v<To, From>) return value;
    else if constexpr (std::is_same_v<To, std::string>) return toText(value);
    else if constexpr (std::is_same_v<To, std::int64_t>) return toWhole(value);
    else if constexpr (std::is_floating_point_v<To>) return To(Value(value).asDouble());
    else if constexpr (std::is_same_v<From, std::string>) return isTrue(value);
    else return value != 0;
}

/// An integer that is too large for int becomes a double, so that older versions of the game can read it, too.
template<class T> platform::Setting settingOf(const T& value)
{
    if constexpr (!std::is_same_v<T, std::int64_t>) return value;
    else if (std::in_range<int>(value)) return int(value);
    else return double(value);
}

template<class T> T fromOldFile(const std::string& text)
{
    if constexpr (std::is_same_v<T, bool>) return text == "true";
    else return convert<T>(text);
}

/// Returns null if the old file is missing, empty or damaged.
std::unique_ptr<tinyxml2::XMLDocument> readOldFile()
{
    if (!UserDefault::isXMLFileExist()) return nullptr;
    const std::string path = UserDefault::getXMLFilePath(), xml = FileUtils::getInstance()->getStringFromFile(path);
    if (xml.empty()) return log("can not read xml file"), nullptr;
    auto file = std::make_unique<tinyxml2::XMLDocument>();
    if (!parseXml(*file, xml, path)) return nullptr;
    if (!file->RootElement()) return log("read root node error"), nullptr;
    return file;
}

}

UserDefault* UserDefault::getInstance()
{
    if (!userDefault) userDefault = new UserDefault;
    return userDefault;
}

void UserDefault::destroyInstance() { delete std::exchange(userDefault, nullptr); }

bool UserDefault::getBoolForKey(const std::string& key, bool defaultValue) { return get(key, defaultValue); }

std::int64_t UserDefault::getIntegerForKey(const std::string& key, std::int64_t defaultValue)
{
    return get(key, defaultValue);
}

float UserDefault::getFloatForKey(const std::string& key, float defaultValue) { return get(key, defaultValue); }

double UserDefault::getDoubleForKey(const std::string& key, double defaultValue) { return get(key, defaultValue); }

std::string UserDefault::getStringForKey(const std::string& key, const std::string& defaultValue)
{
    return get(key, defaultValue);
}

void UserDefault::setBoolForKey(const std::string& key, bool value) { set(key, value); }

void UserDefault::setIntegerForKey(const std::string& key, std::int64_t value) { set(key, value); }

void UserDefault::setFloatForKey(const std::string& key, float value) { set(key, value); }

void UserDefault::setDoubleForKey(const std::string& key, double value) { set(key, value); }

void UserDefault::setStringForKey(const std::string& key, const std::string& value) { set(key, value); }

void UserDefault::flush() { storage().flush(); }

std::string UserDefault::getXMLFilePath() { return storage().cachesPath() + "UserDefault.xml"; }

bool UserDefault::isXMLFileExist()
{
    std::error_code error;
    return std::filesystem::exists(getXMLFilePath(), error);
}

UserDefault::UserDefault() : _oldFile(readOldFile())
{
    if (!_oldFile) return;
    const std::string left = get<std::string>(leftOldFile, "");
    std::istringstream keys(left);
    for (std::string key; keys >> key;)
        while (auto* old = findInOldFile(key)) old->Parent()->DeleteChild(old);
    if (!left.empty() || _oldFile->RootElement()->NoChildren()) saveOldFile();
}

UserDefault::~UserDefault() = default;

template<class T> T UserDefault::get(const std::string& key, const T& defaultValue)
{
    if (auto* old = findInOldFile(key)) {
        if (const char* text = old->GetText()) {
            const T value = fromOldFile<T>(text);
            set(key, value);
            return value;
        }
        removeFromOldFile(old);
    }
    const auto stored = storage().get(key);
    return stored ? std::visit([](const auto& value) { return convert<T>(value); }, *stored) : defaultValue;
}

template<class T> void UserDefault::set(const std::string& key, const T& value)
{
    storage().set(key, settingOf(value));
    if (auto* old = findInOldFile(key)) removeFromOldFile(old);
}

tinyxml2::XMLElement* UserDefault::findInOldFile(const std::string& key) const
{
    return _oldFile ? _oldFile->RootElement()->FirstChildElement(key.c_str()) : nullptr;
}

void UserDefault::removeFromOldFile(tinyxml2::XMLElement* element)
{
    storage().set(leftOldFile, get<std::string>(leftOldFile, "") + element->Name() + ' ');
    element->Parent()->DeleteChild(element);
    // Change the file only after the settings are on disk, because it has the only copy until then.
    if (storage().flush()) saveOldFile();
}

void UserDefault::saveOldFile()
{
    bool isSaved;
    if (_oldFile->RootElement()->FirstChildElement()) {
        tinyxml2::XMLPrinter printer;
        _oldFile->Print(&printer);
        isSaved = writeXml(printer.CStr(), getXMLFilePath());
    } else {
        std::error_code error;
        std::filesystem::remove(getXMLFilePath(), error);
        isSaved = !error;
        _oldFile.reset();
    }
    if (isSaved) storage().remove(leftOldFile);
}

}
