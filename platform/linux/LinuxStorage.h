#pragma once

#include "platform/desktop/Settings.h"
#include "platform/linux/GameFolders.h"
#include "platform/linux/SingleInstance.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace platform {

/// Keeps the game's files in the folders of the user. The settings are in another folder, where the game can't
/// overwrite them with a file of its own.
class LinuxStorage : public Storage {
public:
    explicit LinuxStorage(const Options& options);
    ~LinuxStorage() override;

    const SingleInstance& instance() const { return _instance; }
    bool isTaken() const { return _instance.isTaken(); }

    std::string bundlePath() const override { return _folders.game; }
    std::string documentsPath() const override { return _folders.documents; }
    std::string cachesPath() const override { return _folders.caches; }
    std::string settingsPath() const override { return _folders.settings; }

    std::optional<Setting> get(const std::string& key) const override;
    void set(const std::string& key, Setting value) override;
    void remove(const std::string& key) override;
    bool flush() override;

private:
    void changed();
    void saveChanges(std::stop_token stop);

    const GameFolders _folders;
    const std::string _settingsPath = _folders.settings / "settings.json";
    const SingleInstance _instance;

    std::mutex _writing;   // only one thread may write the file, or an older state could replace a newer one
    bool _failing = false;
    bool _isUnread = false;      // the settings file exists but can't be read; keep it under another name
    std::mutex mutable _mutex;   // guards _settings, _unsaved and the creation of _saver
    Settings _settings;
    bool _unsaved = false;
    std::condition_variable_any _change;
    std::jthread _saver;   // saves the settings, so that a slow disk doesn't delay a frame; created by the first change
};

}
