#pragma once

#include "platform/Sharing.h"

#include <concepts>

namespace app {

/// The base of everything that is sent between a game and Tessel: requests, responses, media messages and their
/// objects. A class lists its fields once, in `codeFields`, for both writing and reading.
class TLObject {
public:
    using Text = std::optional<std::string>;
    using Data = std::optional<platform::Bytes>;

    virtual ~TLObject() = default;

    platform::Dictionary encodeToNSDict();
    void decodeFromNSDict(const platform::Dictionary& dictionary);
    virtual bool isValid() = 0;   // if not, reports the reason

    // For the report about a failure.
    const char* className() const { return _className; }
    virtual std::string stringifyToJSONString() const { return "nil"; }
    virtual Data attachment() const { return std::nullopt; }

protected:
    /// Writes fields to a dictionary, or reads them. A field without a value has no key in it.
    struct Coder {
        platform::Dictionary* to = nullptr;
        const platform::Dictionary* from = nullptr;

        template<class T> void operator()(const char* key, std::optional<T>& field) const
        {
            if (from) field = platform::lookUp<T>(*from, key);
            else if (field) (*to)[key] = *field;
        }
        template<std::integral T> void operator()(const char* key, T& field) const
        {
            using Stored = std::conditional_t<std::same_as<T, bool>, bool, std::int64_t>;
            if (from) field = T(platform::lookUp<Stored>(*from, key).value_or(0));
            else (*to)[key] = Stored(field);
        }
    };

    explicit TLObject(const char* className) : _className(className) {}
    virtual void codeFields(const Coder& field) = 0;

    // The length of a text is its number of UTF-16 code units. Missing texts and data have the length 0.
    static constexpr std::size_t longestText = 10240, largestData = 10485760;
    static std::size_t lengthOf(const Text& text);
    static std::size_t lengthOf(const Data& data) { return data ? data->size() : 0; }

    // Both report a failure and then return false.
    bool fail(const std::string& reason) const;
    bool checkLength(const std::string& label, std::size_t length, std::size_t limit) const;

    /// Returns a text such as "{name:value,name:nil}".
    static std::string describe(std::initializer_list<std::pair<const char*, Text>> fields);

private:
    const char* _className;
};

}
