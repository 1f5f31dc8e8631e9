#include "engine/skeleton/spJson.h"

#include "engine/base/StringUtils.h"

#include <cctype>
#include <charconv>
#include <strings.h>

namespace sp {

namespace {

bool isDigit(char c) { return c >= '0' && c <= '9'; }

void appendCharacter(std::string& json, char c)
{
    if (c > 0 && c < ' ') json += cc::StringUtils::format("\\u%04x", c);
    else json += c;
}

/// The character code if the text begins with an escape \uXXXX, otherwise -1.
int codeAt(std::string_view text)
{
    int code = -1;
    if (text.size() < 6 || !text.starts_with("\\u") || !std::isxdigit(std::uint8_t(text[2]))) return -1;
    return std::from_chars(&text[2], &text[2] + 4, code, 16).ptr == &text[2] + 4 ? code : -1;
}

/// Converts the escape at the start of the text. Returns its length in the text.
std::size_t appendEscape(std::string& json, std::string_view text)
{
    constexpr std::string_view known = "\"\\/bfnrt";
    constexpr std::size_t codeLength = 6;
    const int code = codeAt(text);
    if (code >= 0) {
        const auto isHalf = [](int code, int first) { return code >= first && code < first + 0x400; };
        const bool isHigh = isHalf(code, 0xD800), isLow = isHalf(code, 0xDC00);
        const bool isPair = isHigh && isHalf(codeAt(text.substr(codeLength)), 0xDC00);
        const std::size_t length = isPair ? 2 * codeLength : codeLength;
        if (isPair || (code && !isHigh && !isLow)) json += text.substr(0, length);
        return length;
    }
    if (text.size() < 2) return 1;
    if (known.find(text[1]) != known.npos) json += text.substr(0, 2);
    else appendCharacter(json, text[1]);
    return 2;
}

}

std::string toStrictJson(std::string_view text)
{
    std::string json;
    json.reserve(text.size());
    bool isInString = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (c == '"') isInString = !isInString;
        if (isInString && c == '\\') {
            i += appendEscape(json, text.substr(i)) - 1;
        } else if (isInString) {
            appendCharacter(json, c);
        } else {
            const char last = json.empty() ? ' ' : json.back();
            const bool isNeedless =
                c == '0' && i + 1 < text.size() && isDigit(text[i + 1]) && !isDigit(last) && last != '.';
            if (!isNeedless) json += c > 0 && c < ' ' ? ' ' : c;
        }
    }
    return json;
}

Json Json::getItem(const char* key) const
{
    for (Json member : members())
        if (strcasecmp(member.name(), key) == 0) return member;
    return cc::Json();
}

std::optional<std::string> Json::getString(const char* key) const
{
    const Json item = getItem(key);
    if (!item.isText()) return {};
    return std::string(item.asText());
}

float Json::getFloat(const char* key, float missing) const
{
    const Json item = getItem(key);
    return item ? item.asNumber() : missing;
}

int Json::getInt(const char* key, int missing) const
{
    const Json item = getItem(key);
    if (!item) return missing;
    return item.asFlag() ? 1 : item.asInteger();
}

}
