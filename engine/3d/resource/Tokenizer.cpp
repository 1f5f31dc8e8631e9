#include "engine/3d/resource/Tokenizer.h"

#include "engine/3d/core/XMLDoc.h"

#include <algorithm>

namespace H3D {

bool Tokenizer::checkToken(std::string_view word)
{
    if (!equalsIgnoringCase(_token, word)) return false;
    next();
    return true;
}

std::string Tokenizer::getToken()
{
    std::string token(_token);
    next();
    return token;
}

std::string Tokenizer::getToken(std::string_view allowedCharacters)
{
    return _token.find_first_not_of(allowedCharacters) == _token.npos ? getToken() : "";
}

bool Tokenizer::seekToken(std::string_view word)
{
    for (; hasToken(); next())
        if (checkToken(word)) return true;
    return false;
}

void Tokenizer::next()
{
    constexpr std::size_t maxLength = 127;
    skipSpace();
    const bool isQuoted = _rest.starts_with('"');
    _rest.remove_prefix(isQuoted);
    const std::size_t end = _rest.find_first_of(isQuoted ? "\"\r\n" : " \t\n\r{}()<>=,;");
    const std::string_view token = _rest.substr(0, isQuoted ? end : std::max<std::size_t>(end, 1));
    _rest.remove_prefix(std::min(token.size() + isQuoted, _rest.size()));
    _token = token.substr(0, maxLength);
}

void Tokenizer::skipSpace()
{
    for (; _rest.substr(0, 1).find_first_of(" \t\r\n") == 0; _rest.remove_prefix(1))
        if (_rest[0] == '\n' || (_rest[0] == '\r' && !_rest.starts_with("\r\n"))) ++_line;
}

}
