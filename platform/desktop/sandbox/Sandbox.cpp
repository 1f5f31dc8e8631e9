#include "platform/desktop/sandbox/Sandbox.h"

#include "platform/desktop/sandbox/Json.h"

#include <algorithm>
#include <array>
#include <cstdio>

namespace fs = std::filesystem;

namespace platform {

namespace {

rapidjson::Document readSettings(const fs::path& file)
{
    const auto text = readFile(file);
    auto settings = parseJson(text.value_or("{}"));
    if (!settings.IsObject()) std::fprintf(stderr, "%s: no JSON object\n", file.c_str());
    return settings;
}

Sandbox::Product::Outcome readOutcome(const rapidjson::Value& value)
{
    using Outcome = Sandbox::Product::Outcome;
    constexpr std::array<std::string_view, 4> names{"purchased", "failed", "deferred", "unanswered"};
    if (value.IsNull()) return Outcome::purchased;
    const auto found = std::ranges::find(names, value.IsString() ? value.GetString() : "");
    if (found != names.end()) return Outcome(found - names.begin());
    std::fprintf(
        stderr, "sandbox.json: an \"outcome\" must be \"purchased\", \"failed\", \"deferred\" or \"unanswered\"\n");
    return Outcome::failed;
}

/// Creates the first of the folders "0001", "0002" ... that doesn't exist yet. Returns an empty path if that fails.
fs::path makeNextFolder(const fs::path& parent)
{
    std::error_code error;
    fs::create_directories(parent, error);
    for (int number = 1; !error; ++number) {
        char name[16];
        std::snprintf(name, sizeof name, "%04d", number);
        if (fs::create_directory(parent / name, error)) return parent / name;
    }
    return {};
}

std::string extensionOf(const Bytes& image)
{
    const std::string_view bytes(reinterpret_cast<const char*>(image.data()), image.size());
    return bytes.starts_with("\x89PNG") ? ".png" : bytes.starts_with("\xff\xd8") ? ".jpg" : "";
}

bool save(const Sandbox::Share& share, const fs::path& folder)
{
    const auto bytesOf = [](const std::string& text) { return Bytes(text.begin(), text.end()); };
    std::map<std::string, Bytes> files;
    if (share.text) files["text.txt"] = bytesOf(*share.text);
    if (share.scene) files["scene.txt"] = bytesOf(std::to_string(*share.scene));
    if (share.image) files["image" + extensionOf(*share.image)] = *share.image;
    if (share.thumbnail) files["thumbnail" + extensionOf(*share.thumbnail)] = *share.thumbnail;
    return std::ranges::all_of(
        files, [&](auto& file) { return writeFile(folder / file.first, file.second, Durability::survivesCrash); });
}

}

Sandbox::Sandbox(RunLoop& runLoop, const fs::path& game, const fs::path& documents)
    : _runLoop(runLoop), _settings(game / "sandbox.json"), _folder(documents / "sandbox")
{}

std::optional<Sandbox::Product> Sandbox::product(const std::string& id) const
{
    const auto settings = readSettings(_settings);
    const auto& product = member(member(settings, "products"), id);
    if (!product.IsObject()) return std::nullopt;
    return Product{readOutcome(member(product, "outcome")), member(product, "restorable").IsTrue()};
}

Sandbox::Answer Sandbox::receive(const std::string& service, const Share& share) const
{
    const auto refuse = [&](Answer answer) {
        std::fprintf(stderr, "sandbox: %s refuses with %d: %s\n", service.c_str(), answer.code,
            answer.error.value_or("").c_str());
        return answer;
    };
    if (!share.text && !share.image) return refuse({-1, "there is nothing to share"});
    const Answer answer = answerOf(service);
    if (answer.code != 0) return refuse(answer);

    const fs::path folder = makeNextFolder(_folder / service);
    if (folder.empty() || !save(share, folder)) return refuse({-1, "the files can't be written"});
    std::fprintf(stderr, "sandbox: nothing was sent; the shared files are in %s\n", folder.c_str());
    return answer;
}

void Sandbox::later(std::function<void()> function) const
{
    _runLoop.post([life = std::weak_ptr(_life), function = std::move(function)] {
        if (!life.expired()) function();
    });
}

void Sandbox::openGame(const std::string& url) const
{
    later([this, url] {
        if (_runLoop.onOpenURL) _runLoop.onOpenURL(url);
    });
}

Sandbox::Answer Sandbox::answerOf(const std::string& service) const
{
    const auto settings = readSettings(_settings);
    const auto& wanted = member(member(settings, "sharing"), service);
    Answer answer;
    if (auto& code = member(wanted, "code"); code.IsInt()) answer.code = code.GetInt();
    if (auto& error = member(wanted, "error"); error.IsString()) answer.error = error.GetString();
    return answer;
}

}
