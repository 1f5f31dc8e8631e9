#include "platform/desktop/Settings.h"

#include <rapidjson/document.h>
#include <rapidjson/writer.h>

#include <array>
#include <charconv>

namespace platform {

namespace {

constexpr std::array typeNames{"bool", "int", "float", "double", "string"};   // in the order of the types in Setting
static_assert(typeNames.size() == std::variant_size_v<Setting>);

template<class Number> std::optional<Setting> parseNumber(std::string_view text)
{
    Number number;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
    if (error != std::errc() || end != text.end()) return {};
    return number;
}

std::optional<Setting> parse(std::string_view type, const rapidjson::Value& value)
{
    if (type == "bool" && value.IsBool()) return value.GetBool();
    if (!value.IsString()) return {};
    const std::string_view text(value.GetString(), value.GetStringLength());
    if (type == "int") return parseNumber<int>(text);
    if (type == "float") return parseNumber<float>(text);
    if (type == "double") return parseNumber<double>(text);
    if (type == "string") return std::string(text);
    return {};
}

}

std::string toText(const Settings& settings)
{
    using Utf8 = rapidjson::UTF8<>;
    rapidjson::StringBuffer text;
    rapidjson::Writer<rapidjson::StringBuffer, Utf8, Utf8, rapidjson::CrtAllocator, rapidjson::kWriteNanAndInfFlag>
        writer(text);

    struct {
        decltype(writer)& to;
        void operator()(bool value) { to.Bool(value); }
        void operator()(int value) { to.Int(value); }
        void operator()(double value) { to.Double(value); }
        void operator()(const std::string& value) { to.String(value.data(), value.size()); }
    } writeValue{writer};

    writer.StartObject();
    for (const auto& [key, setting] : settings) {
        writer.Key(key.data(), key.size());
        writer.StartObject();
        writer.Key(typeNames[setting.index()]);
        std::visit(writeValue, setting);
        writer.EndObject();
    }
    writer.EndObject();
    return {text.GetString(), text.GetSize()};
}

std::optional<Settings> parseSettings(std::string_view text)
{
    // The library leaves numbers as text, because its own conversion to double can be wrong in the last digit.
    constexpr unsigned flags =
        rapidjson::kParseIterativeFlag | rapidjson::kParseNanAndInfFlag | rapidjson::kParseNumbersAsStringsFlag;
    rapidjson::Document document;
    document.Parse<flags>(text.data(), text.size());
    if (!document.IsObject()) return std::nullopt;
    Settings settings;
    for (const auto& [key, typed] : document.GetObject()) {
        if (!typed.IsObject() || typed.MemberCount() != 1) continue;
        const auto& [type, value] = *typed.MemberBegin();
        if (auto setting = parse(type.GetString(), value))
            settings[{key.GetString(), key.GetStringLength()}] = std::move(*setting);
    }
    if (settings.empty() && !document.ObjectEmpty()) return std::nullopt;
    return settings;
}

}
