#include "engine/file/Json.h"

#include "engine/base/Complaint.h"
#include "engine/base/Scanning.h"
#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"

#include <rapidjson/error/en.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <limits>

namespace cc {

namespace {

bool nestsDeeperThan(const rapidjson::Value& value, int depth)
{
    if (!value.IsArray() && !value.IsObject()) return false;
    if (depth == 0) return true;
    const auto isTooDeep = [depth](const rapidjson::Value& inner) { return nestsDeeperThan(inner, depth - 1); };
    if (value.IsArray()) return std::any_of(value.Begin(), value.End(), isTooDeep);
    for (auto& member : value.GetObject())
        if (isTooDeep(member.value)) return true;
    return false;
}

template<class Number> Number numberIn(const rapidjson::Value& value)
{
    using Limits = std::numeric_limits<Number>;
    return Number(std::clamp<double>(value.GetDouble(), Limits::lowest(), Limits::max()));
}

/// Line and column as in a text editor, but columns count bytes.
std::string positionText(std::string_view text, std::size_t offset)
{
    const std::string_view before = text.substr(0, offset);
    const auto line = std::ranges::count(before, '\n') + 1;
    const auto column = offset - before.rfind('\n');   // in the first line, rfind returns npos, which is -1
    return StringUtils::format("line %td, column %zu", line, column);
}

}

std::string_view Json::asText(std::string_view def) const
{
    return isText() ? std::string_view(_value->GetString(), _value->GetStringLength()) : def;
}

bool Json::asFlag(bool def) const { return isNull() ? def : _value->IsTrue(); }

float Json::asNumber(float def) const { return isNumber() ? numberIn<float>(*_value) : def; }

int Json::asInteger(int def) const { return isNumber() ? numberIn<int>(*_value) : def; }

std::string Json::toString() const
{
    rapidjson::StringBuffer text;
    rapidjson::Writer writer(text);
    if (_value) _value->Accept(writer);
    return text.GetString();
}

Json Json::at(Key key) const
{
    if (!isObject()) return {};
    const auto member = _value->FindMember(key);
    return member == _value->MemberEnd() ? Json() : ofMember(*member);
}

Json Json::at(int index) const
{
    const auto all = array();
    return index >= 0 && index < std::ssize(all) ? ofElement(all[index]) : Json();
}

std::span<const rapidjson::Value> Json::array() const
{
    if (!isList()) return {};
    return {_value->Begin(), _value->Size()};
}

std::span<const Json::Member> Json::object() const
{
    if (!isObject() || _value->ObjectEmpty()) return {};
    return {&*_value->MemberBegin(), _value->MemberCount()};
}

JsonDocument parseJson(std::string_view text, const std::string& name, std::size_t* faultOffset)
{
    const std::size_t start = text.starts_with(byteOrderMark) ? byteOrderMark.size() : 0;

    auto tree = std::make_unique<rapidjson::Document>();
    // Stop after the first value, because decrypted files may end in padding.
    tree->Parse<rapidjson::kParseIterativeFlag | rapidjson::kParseStopWhenDoneFlag>(
        text.data() + start, text.size() - start);
    const std::size_t offset = start + tree->GetErrorOffset();
    if (tree->HasParseError())
        log("%s, %s: %s", name.c_str(), positionText(text, offset).c_str(), GetParseError_En(tree->GetParseError()));
    else if (nestsDeeperThan(*tree, maxJsonDepth)) log("%s: nested too deeply", name.c_str());
    else return JsonDocument(std::move(tree));
    if (faultOffset) *faultOffset = offset;
    return {};
}

JsonDocument readJson(const std::string& fileName)
{
    const Data file = FileUtils::getInstance()->getDataFromFile(fileName);
    if (!file.isNull()) return parseJson(file.text(), fileName);
    complain(fileName + ": can't be read");
    return {};
}

}
