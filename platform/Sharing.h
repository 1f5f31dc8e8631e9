// Interfaces to other applications of the phone. They reply by opening a link to the game, see RunLoop::onOpenURL.
#pragma once

#include <any>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace platform {

using Bytes = std::vector<std::uint8_t>;

/// Data that applications exchange. A value is a bool, std::int64_t, std::string, Bytes or another Dictionary.
using Dictionary = std::map<std::string, std::any>;

/// Returns nothing if the key is missing or its value has another type: other applications can write anything.
template<class T> std::optional<T> lookUp(const Dictionary& dictionary, const std::string& key)
{
    const auto found = dictionary.find(key);
    const T* value = found == dictionary.end() ? nullptr : std::any_cast<T>(&found->second);
    if (!value) return std::nullopt;
    return *value;
}

/// The pasteboard that all applications share. It holds either a text, or a dictionary with the name of its type. Each
/// new content replaces the old one.
class Pasteboard {
public:
    virtual ~Pasteboard() = default;

    virtual std::string text() const = 0;
    virtual void setText(const std::string& text) = 0;
    virtual std::optional<Dictionary> item(const std::string& type) const = 0;
    virtual void setItem(const std::string& type, Dictionary item) = 0;
};

/// Starts the application that a URL's scheme belongs to.
class Applications {
public:
    virtual ~Applications() = default;

    virtual bool canOpenURL(const std::string& url) const = 0;
    virtual bool openURL(const std::string& url) = 0;
};

/// The sharing library of the chat service.
class ChatLibrary {
public:
    struct Request {
        bool isTextOnly = false;
        int scene = 0;
        std::optional<std::string> text{};
        std::optional<Bytes> image{}, thumbnail{};
    };
    struct Response {
        int type = 0, code = 0;
        std::optional<std::string> error{};
    };
    class Delegate {
    public:
        virtual ~Delegate() = default;
        virtual void onRequest(int type) = 0;
        virtual void onResponse(const Response& response) = 0;
    };

    virtual ~ChatLibrary() = default;

    virtual bool registerApp(const std::string& id) = 0;
    virtual bool send(const Request& request) = 0;
    virtual bool handleOpenURL(const std::string& url, Delegate& delegate) = 0;
};

/// The sharing library of the microblog service.
class MicroblogLibrary {
public:
    struct Request {
        std::optional<std::string> text;
        std::optional<Bytes> image;
        std::string redirectURI, scope;   // for asking the player for authorisation if the access token isn't valid
        std::string accessToken;
    };
    struct Response {
        enum class Kind { authorization, sendMessage, other };

        Kind kind = Kind::other;
        std::optional<std::string> accessToken{};
    };

    virtual ~MicroblogLibrary() = default;

    virtual bool registerApp(const std::string& key) = 0;
    virtual bool send(const Request& request) = 0;
    virtual bool handleOpenURL(const std::string& url, const std::function<void(const Response&)>& onResponse) = 0;
};

}
