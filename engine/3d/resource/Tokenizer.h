#pragma once

#include <string>
#include <string_view>

namespace H3D {

/// Cuts the FX section of a shader into words, quoted texts and single signs. It holds one token at a time.
class Tokenizer {
public:
    explicit Tokenizer(std::string_view text) : _rest(text) { next(); }

    bool hasToken() const { return !_token.empty(); }
    int getLine() const { return _line; }

    bool checkToken(std::string_view word);                     // in any case of letters; moves on if it is the token
    std::string getToken();                                     // and moves on
    std::string getToken(std::string_view allowedCharacters);   // empty, and stays, if it has others
    bool seekToken(std::string_view word);                      // moves behind it; false when the text ends first

private:
    void next();
    void skipSpace();

    std::string_view _rest, _token;
    int _line = 1;
};

}
