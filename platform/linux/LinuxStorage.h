#pragma once

#include "platform/desktop/Settings.h"
#include "platform/linux/GameFolders.h"
#include "platform/linux/SoleClient.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace platform {

/// The folders of the user, and the settings in a file of their own beside them, where no game file can replace it.
class LinuxStorage : public Storage {
public:
    explicit LinuxStorage(const Options& options);
    ~LinuxStorage() override;

    const SoleClient& client() const { return _client; }
    bool isTaken() const { return _client.isTaken(); }

    std::string bundlePath() const override { return _folders.game; }
    std::string documentsPath() const override { return _folders.documents; }
    std::string cachesPath() const override { return _folders.caches; }

    std::optional<Setting> get(const std::string& key) const override;
    void set(const std::string& key, Setting value) override;
    void remove(const std::string& key) override;
    bool flush() override;

private:
    void changed();
    void saveChanges(std::stop_token stop);

    const GameFolders _folders;
    const std::string _settingsPath = _folders.settings / "settings.json";
    const SoleClient _client;

    std::mutex _writing;   // an older state must not come after a newer one
    bool _failing = false;
    bool _isUnread = false;      // the file that is there is to be kept
    std::mutex mutable _mutex;   // for what is below
    Settings _settings;
    bool _unsaved = false;
    std::condition_variable_any _change;
    std::jthread _saver;   // a slow disk must not hold up a frame; starts with the first change
};

}
