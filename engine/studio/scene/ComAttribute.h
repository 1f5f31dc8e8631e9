#pragma once

#include "engine/base/Value.h"
#include "engine/file/Json.h"
#include "engine/scene/node/Component.h"

namespace ccs {

/// Named values of a game object. A value that a game hasn't set comes from the JSON file. If the file doesn't have it
/// either, the getters return the default.
class ComAttribute : public cc::Component {
public:
    static ComAttribute* create() { return cc::autoreleased<ComAttribute>(); }
    static cc::Ref* createInstance() { return create(); }
    ComAttribute() { setName("CCComAttribute"); }

    void setInt(const std::string& key, int value) { _values[key] = value; }
    void setFloat(const std::string& key, float value) { _values[key] = value; }
    void setBool(const std::string& key, bool value) { _values[key] = value; }
    void setString(const std::string& key, const std::string& value) { _values[key] = value; }

    int getInt(const std::string& key, int def = 0) const;
    float getFloat(const std::string& key, float def = 0) const;
    bool getBool(const std::string& key, bool def = false) const;
    std::string getString(const std::string& key, const std::string& def = {}) const;

    bool parse(const std::string& jsonFile);   // replaces the previous file
    bool serialize(const cc::Json& json) override;

private:
    const cc::Value* find(const std::string& key) const;
    bool isInFile(const std::string& key) const;

    cc::ValueMap _values;
    cc::JsonDocument _file;
};

}
