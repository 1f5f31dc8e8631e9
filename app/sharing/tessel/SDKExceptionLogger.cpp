#include "app/sharing/tessel/SDKExceptionLogger.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/file/Json.h"
#include "engine/network/HttpTransfer.h"

#include <iconv.h>

namespace app {
namespace {

constexpr char sdkVersion[] = "2.2";
constexpr char formType[] = "application/x-www-form-urlencoded";
constexpr char boundary[] = "---------------------------458746hxqlsuhueiekgz5092595";

/// The service uses GB 18030. Invalid bytes become "?".
std::string convert(std::string text, const char* from, const char* to)
{
    const iconv_t converter = iconv_open(to, from);
    if (converter == iconv_t(-1)) return text;
    std::string converted(text.size() * 2, '\0');   // enough for both directions
    char *in = text.data(), *out = converted.data();
    std::size_t left = text.size(), space = converted.size();
    while (iconv(converter, &in, &left, &out, &space) == std::size_t(-1) && left > 0 && space > 0) {
        *out++ = '?', --space;
        ++in, --left;
    }
    iconv_close(converter);
    converted.resize(out - converted.data());
    return converted;
}
std::string toGB18030(const std::string& text) { return convert(text, "UTF-8", "GB18030"); }
std::string fromGB18030(const std::string& text) { return convert(text, "GB18030", "UTF-8"); }

std::string escaped(const std::string& bytes, bool (*needsIt)(char))
{
    std::string text;
    for (const char c : bytes)
        text += needsIt(c) ? cc::StringUtils::format("%%%02X", std::uint8_t(c)) : std::string(1, c);
    return text;
}
bool isNoPartOfURLs(char c) { return !std::isalnum(std::uint8_t(c)) && c != '-' && c != '.' && c != '_' && c != '~'; }
bool meansSomethingInForms(char c) { return c == '&' || c == '%' || c == '+'; }

std::string uploadBody(const platform::Bytes& file)
{
    const std::string line = std::string("\r\n--") + boundary;
    return line + "\r\nContent-Disposition: form-data; name=\"Filedata\"; filename=\"dddd\"\r\n" +
           "Content-Type: application/octet-stream; charset=UTF-8\r\n\r\n" + std::string(file.begin(), file.end()) +
           line + "--\r\n";
}

/// The ID in the response to an upload. Empty if the upload has failed.
std::string fileIdOf(const std::string& response)
{
    const auto document = cc::parseJson(response, "the response to an upload");
    const auto word = [&](const char* key) {   // numbers and booleans may be in quotes
        const cc::Json value = document.at(key);
        return value.isNumber() || value.isFlag() ? value.toString() : std::string(value.asText());
    };
    return word("success") == "true" || word("success") == "1" ? word("fileId") : "";
}

}

void SDKExceptionLogger::send(
    const std::string& reason, const TLObject* related, const std::string& appID, bool fromWap, std::time_t now)
{
    if (related) cc::log("sdk error: %s %s", related->className(), reason.c_str());
    if (_config.feedbackServer.empty() || now <= _lastLogTimestamp + 60) return;
    _lastLogTimestamp = now;

    constexpr std::size_t tooLarge = 10485760;
    auto file = related ? related->attachment() : std::nullopt;
    if (file && file->size() >= tooLarge) file.reset();
    const std::string form = commentForm(reportText(reason, related, appID), fromWap);
    _queue.run([this, form, file = std::move(file)](auto stop) { feedBack(form, file, stop); });
}

std::string SDKExceptionLogger::reportText(
    const std::string& reason, const TLObject* related, const std::string& appID) const
{
    const auto device = _system.identity();
    std::string text = "OS:iOS" + device.systemVersion + "\ndevice:" + device.machine;
    text += "\napp:" + appID + ',' + _config.name + ',' + _config.version + "\n sdkversion:" + sdkVersion;
    if (related) {
        text += std::string("\n operation:") + related->className();
        text += "\n data:" + related->stringifyToJSONString() + "\n stacktrace:nil";
    }
    return text + "\n reason:" + reason;
}

std::string SDKExceptionLogger::commentForm(const std::string& report, bool fromWap) const
{
    const auto device = _system.identity();
    const auto screen = _system.screen();
    const auto pixels = [&](float points) { return std::to_string(int(int(points) * screen.scale)); };
    const std::string resolution = pixels(screen.width) + " * " + pixels(screen.height) + "; " + device.model + '/' +
                                   device.systemVersion + "; " + _config.name + '/' + _config.version;

    std::string form = "feedbackId=16025&productId=29001&userName=TLSDK";
    form += std::string("&title=") + (fromWap ? "wap分享Log" : "IOS SDK 分享Log") + "分享失败" + sdkVersion;
    form += "&content=" + escaped(toGB18030(report), isNoPartOfURLs);
    form += "&resolution=" + escaped(resolution, meansSomethingInForms);
    return toGB18030(form);
}

void SDKExceptionLogger::feedBack(const std::string& form, const TLObject::Data& file, std::stop_token stop) const
{
    enum Status : unsigned long { nothingWaits, attachmentWaits, attachmentIsUploaded };
    const auto post = [&](Status status, const char* path, const std::string& type, const std::string& body) {
        const cc::network::HttpTransfer transfer{.method = "POST",
            .url = _config.feedbackServer + path,
            .headers = {"Content-Type: " + type},
            .body = body,
            .timeout = std::chrono::seconds(60)};
        const auto reply = transfer.perform(stop);
        if (reply.succeeded() && reply.status / 100 == 2) return fromGB18030(reply.body);
        if (status != nothingWaits) cc::log("\nfeed back error : status: %lu", static_cast<unsigned long>(status));
        return std::string();
    };

    const std::string cid = post(file ? attachmentWaits : nothingWaits, "/ft/commentInner.fb?cid", formType, form);
    if (!file || cid.empty()) return;
    const std::string uploadType = std::string("multipart/form-data; boundary=") + boundary;
    const std::string fileId = fileIdOf(post(attachmentIsUploaded, "/ft/file.fb?op=up", uploadType, uploadBody(*file)));
    if (fileId.empty()) return;
    const std::string link = "cid=" + escaped(cid, meansSomethingInForms) +
                             "&productId=29001&pictureId=" + escaped(fileId, meansSomethingInForms);
    post(nothingWaits, "/ft/upCmtAttach.fb", formType, toGB18030(link));
}

}
