#include "engine/studio/scene/ComAttribute.h"

#include "engine/studio/scene/ComponentEntry.h"

namespace ccs {

using std::string;

int ComAttribute::getInt(const string& key, int def) const
{
    if (auto* value = find(key)) return value->asInt();
    return isInFile(key) ? _file.integer(key.c_str()) : def;
}

float ComAttribute::getFloat(const string& key, float def) const
{
    if (auto* value = find(key)) return value->asFloat();
    return isInFile(key) ? _file.number(key.c_str()) : def;
}

bool ComAttribute::getBool(const string& key, bool def) const
{
    if (auto* value = find(key)) return value->asBool();
    return isInFile(key) ? _file.flag(key.c_str()) : def;
}

string ComAttribute::getString(const string& key, const string& def) const
{
    if (auto* value = find(key)) return value->asString();
    return _file.text(key.c_str(), def);
}

bool ComAttribute::parse(const string& jsonFile)
{
    _file = cc::readJson(jsonFile);
    return bool(_file);
}

bool ComAttribute::serialize(const cc::Json& json)
{
    const ComponentEntry entry(json);
    if (!entry.isValid()) return false;
    setName(entry.getName());
    if (!entry.namesFile()) return false;
    parse(entry.getFilePath());   // no error if this fails: the component can still hold values
    return true;
}

const cc::Value* ComAttribute::find(const string& key) const
{
    const auto found = _values.find(key);
    return found == _values.end() ? nullptr : &found->second;
}

bool ComAttribute::isInFile(const string& key) const { return _file.has(key.c_str()); }

}
