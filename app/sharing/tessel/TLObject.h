#pragma once

#include "platform/Sharing.h"

#include <concepts>

namespace app {

/// What travels between a game and Tessel, whole or as a piece: a request, a response, a media message or its object.
/// A class lists its fields once, in `codeFields`, which serves both for writing and for reading.
class TLObject {
public:
    using Text = std::optional<std::string>;
    using Data = std::optional<platform::Bytes>;

    virtual ~TLObject() = default;

    platform::Dictionary encodeToNSDict();
    void decodeFromNSDict(const platform::Dictionary& dictionary);
    virtual bool isValid() = 0;   // reports why not

    // For the report of a failure.
    const char* className() const { return _className; }
    virtual std::string stringifyToJSONString() const { return "nil"; }
    virtual Data attachment() const { return std::nullopt; }

protected:
    /// Moves fields to a dictionary, or back. One without a value has no key.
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

    // Texts are measured in UTF-16 code units. What is missing has the length 0.
    static constexpr std::size_t longestText = 10240, largestData = 10485760;
    static std::size_t lengthOf(const Text& text);
    static std::size_t lengthOf(const Data& data) { return data ? data->size() : 0; }

    // Both report a failure, and answer false for it.
    bool fail(const std::string& reason) const;
    bool checkLength(const std::string& label, std::size_t length, std::size_t limit) const;

    /// "{name:value,name:nil}"
    static std::string describe(std::initializer_list<std::pair<const char*, Text>> fields);

private:
    const char* _className;
};

}
