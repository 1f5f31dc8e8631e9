#include "platform/desktop/sandbox/SandboxTessel.h"

namespace platform {

namespace {

constexpr char itemType[] = "pasteBoardDataType", messageKey[] = "dictInfoData";
constexpr std::int64_t shareRequest = 1, shareResponse = 3;

Dictionary inner(const Dictionary& outer, const char* key)
{
    return lookUp<Dictionary>(outer, key).value_or(Dictionary());
}

Sandbox::Share shareOf(const Dictionary& request)
{
    const Dictionary message = inner(request, "message");
    const bool isText = lookUp<bool>(request, "bText").value_or(false);
    return {.text = lookUp<std::string>(request, isText ? "text" : "comment"),
        .image = lookUp<Bytes>(inner(message, "mediaObject"), "imageData"),
        .thumbnail = lookUp<Bytes>(message, "thumbData"),
        .scene = lookUp<std::int64_t>(request, "scene")};
}

}

bool SandboxTessel::canOpenURL(const std::string& url) const
{
    return url.starts_with("tessel://") || url.starts_with("tesselopenapi://");
}

bool SandboxTessel::openURL(const std::string& url)
{
    if (!canOpenURL(url)) return false;
    const Dictionary request = inner(_pasteboard.item(itemType).value_or(Dictionary()), messageKey);
    if (url.starts_with("tesselopenapi") && lookUp<std::int64_t>(request, "type") == shareRequest) answer(request);
    return true;
}

void SandboxTessel::answer(const Dictionary& request)
{
    const std::string game = lookUp<std::string>(request, "fromAppID").value_or("");
    const auto [code, error] = _sandbox.receive("tessel", shareOf(request));
    Dictionary response{{"type", shareResponse}, {"code", std::int64_t(code)},
        {"fromAppID", std::string("tesselopenapi")}, {"toAppID", game}};
    if (error) response["errDescription"] = *error;

    // Put the reply on the pasteboard just before the game is opened. Until then, the game may share again, which would
    // replace the reply.
    _sandbox.later([this, response] {
        Dictionary item = _pasteboard.item(itemType).value_or(Dictionary());
        item[messageKey] = response;
        _pasteboard.setItem(itemType, std::move(item));
    });
    _sandbox.openGame(game + "://product=tessel");
}

}
