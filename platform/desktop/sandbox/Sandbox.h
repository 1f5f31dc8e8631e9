#pragma once

#include "platform/Platform.h"
#include "platform/Sharing.h"

#include <filesystem>

namespace platform {

/// Common parts of the classes that simulate the store and other applications. The game's file sandbox.json says how
/// they reply. Everything that the game shares with them is saved in the folder "sandbox" of its documents. Nothing
/// leaves the machine.
class Sandbox {
public:
    struct Product {
        enum class Outcome { purchased, failed, deferred, unanswered } outcome = Outcome::purchased;
        bool isRestorable = false;
    };
    struct Share {
        std::optional<std::string> text{};
        std::optional<Bytes> image{}, thumbnail{};
        std::optional<std::int64_t> scene{};
    };
    struct Answer {
        int code = 0;   // 0 means success
        std::optional<std::string> error{};
    };

    Sandbox(RunLoop& runLoop, const std::filesystem::path& game, const std::filesystem::path& documents);

    std::optional<Product> product(const std::string& id) const;
    Answer receive(const std::string& service, const Share& share) const;
    const std::filesystem::path& folder() const { return _folder; }

    void later(std::function<void()> function) const;   // runs it on the main thread, unless the sandbox was destroyed
    void openGame(const std::string& url) const;        // opens a link to the game later, as another application would

private:
    Answer answerOf(const std::string& service) const;

    RunLoop& _runLoop;
    std::filesystem::path _settings;   // read at every use, so that it can be edited while the game runs
    std::filesystem::path _folder;
    std::shared_ptr<bool> _life = std::make_shared<bool>();
};

}
