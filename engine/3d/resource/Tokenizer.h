#pragma once

#include <string>
#include <string_view>

namespace H3D {

/// Splits the FX section of a shader file into words, quoted texts and single characters. It holds one token at a time.
class Tokenizer {
public:
    explicit Tokenizer(std::string_view text) : _rest(text) { next(); }

    bool hasToken() const { return !_token.empty(); }
    int getLine() const { return _line; }

    bool checkToken(std::string_view word);   // ignores case; if the token is this word, moves to the next one
    std::string getToken();                   // returns the token and moves to the next one
    /// Returns an empty text, and doesn't move, if the token has other characters.
    std::string getToken(std::string_view allowedCharacters);
    bool seekToken(std::string_view word);   // moves behind this word; false if there is none

private:
    void next();
    void skipSpace();

    std::string_view _rest, _token;
    int _line = 1;
};

}
