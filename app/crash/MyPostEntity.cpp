#include "app/crash/MyPostEntity.h"

#include "app/Digests.h"
#include "engine/base/StringUtils.h"

namespace app {

std::string joinEntries(const Entries& entries, std::string_view between, std::string_view after)
{
    std::string text;
    for (auto& [key, value] : entries) text.append(key).append(between).append(value).append(after);
    return text;
}

std::string MyPostEntity::param(const std::string& key) const
{
    const auto found = params.find(key);
    return found == params.end() ? "" : found->second;
}

std::string MyPostEntity::fileStem() const
{
    constexpr std::size_t longest = 200;
    std::string stem;
    for (const unsigned char c : identity()) {
        // These characters could do harm in a path or an HTTP header.
        const bool isHarmful = c < ' ' || c == '/' || c == '\\' || c == '"' || c == '%';
        stem += isHarmful ? cc::StringUtils::format("%%%02X", c) : std::string(1, c);
    }
    return stem.size() <= longest ? stem : md5(identity());
}

bool MyPostEntity::isLike(const MyPostEntity& other) const
{
    return identity() == other.identity() && param("error_type") == other.param("error_type");
}

void MyPostEntity::setFile(const std::string& name, std::string data, std::string uploadType)
{
    files[name] = {std::move(data), std::move(uploadType)};
}

std::string MyPostEntity::multipartBody() const
{
    const std::string line = std::string("--") + boundary;
    const std::string begin = line + "\r\nContent-Disposition: form-data; name=\"";
    std::string body;
    for (auto& [key, value] : params) body += begin + key + "\"\r\n\r\n" + value + "\r\n";
    for (int index = 1; auto& [name, file] : files) {
        body += begin + "file" + std::to_string(index++) + "\"; filename=\"" + name + "\"\r\n";
        body += "Content-Type:" + file.uploadType + "\r\n\r\n" + file.data + "\r\n";
    }
    return body + line + "--\r\n";
}

}
