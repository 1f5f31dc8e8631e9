#include "app/sharing/ShareArguments.h"

#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"

namespace app {
namespace {

std::optional<std::string> textOf(const NativeArguments& table, const char* key)
{
    const auto found = table.find(key);
    if (found == table.end()) return std::nullopt;
    if (auto* text = std::get_if<std::string>(&found->second)) return *text;
    if (auto* number = std::get_if<float>(&found->second)) return cc::StringUtils::format("%.8g", *number);
    return std::nullopt;
}

int integerOf(const NativeArguments& table, const char* key)
{
    const auto found = table.find(key);
    const float* number = found == table.end() ? nullptr : std::get_if<float>(&found->second);
    return (number ? cc::Value(*number) : cc::Value(textOf(table, key).value_or(""))).asInt();
}

}

ShareArguments::ShareArguments(const NativeArguments& table)
    : text(textOf(table, "text")),
      comment(textOf(table, "comment")),
      filename(textOf(table, "filename").value_or("")),
      scene(integerOf(table, "scene_type") == 1 ? 0 : 1)
{}

std::optional<platform::Bytes> ShareArguments::file() const
{
    if (filename.empty()) return std::nullopt;
    const cc::Data data = cc::FileUtils::getInstance()->getDataFromFile(filename);
    if (data.isNull()) return std::nullopt;
    return platform::Bytes(data.bytes().begin(), data.bytes().end());
}

std::optional<SharedImage> ShareArguments::image() const
{
    const auto bytes = file();
    return bytes ? SharedImage::decode(*bytes, filename) : std::nullopt;
}

}
