#pragma once

#include "engine/base/Ref.h"

#include <cstdint>
#include <memory>
#include <string>

namespace tinyxml2 {
class XMLDocument;
class XMLElement;
}

namespace cc {

/// Stores small settings permanently. A stored value of another type is converted.
class UserDefault : public ScriptObject {
public:
    static UserDefault* getInstance();
    static void destroyInstance();

    bool getBoolForKey(const std::string& key, bool defaultValue = false);
    std::int64_t getIntegerForKey(const std::string& key, std::int64_t defaultValue = 0);
    float getFloatForKey(const std::string& key, float defaultValue = 0);
    double getDoubleForKey(const std::string& key, double defaultValue = 0);
    std::string getStringForKey(const std::string& key, const std::string& defaultValue = {});

    void setBoolForKey(const std::string& key, bool value);
    void setIntegerForKey(const std::string& key, std::int64_t value);   // keeps whole numbers up to 2^53
    void setFloatForKey(const std::string& key, float value);
    void setDoubleForKey(const std::string& key, double value);
    void setStringForKey(const std::string& key, const std::string& value);
    void flush();   // all settings are on disk when this returns

    // The settings file of older versions of the game. Each value is moved out of it when a game first gets or sets it.
    static std::string getXMLFilePath();
    static bool isXMLFileExist();

private:
    UserDefault();
    ~UserDefault() override;
    template<class T> T get(const std::string& key, const T& defaultValue);
    template<class T> void set(const std::string& key, const T& value);
    tinyxml2::XMLElement* findInOldFile(const std::string& key) const;
    void removeFromOldFile(tinyxml2::XMLElement* element);
    void saveOldFile();   // deletes the file when it is empty

    std::unique_ptr<tinyxml2::XMLDocument> _oldFile;   // null when there is none
};

}
