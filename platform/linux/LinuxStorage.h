#pragma once

#include "platform/Platform.h"

#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

namespace platform {

/// The folders of the user, and the settings in a file of their own beside them, where no game file can replace it.
class LinuxStorage : public Storage {
public:
    explicit LinuxStorage(const Options& options);
    ~LinuxStorage() override;

    /// Another client plays with the same settings. Both would write over what the other saves.
    bool isTaken() const { return _isTaken; }

    std::string bundlePath() const override { return _bundlePath; }
    std::string documentsPath() const override { return _documentsPath; }
    std::string cachesPath() const override { return _cachesPath; }

    std::optional<Setting> get(const std::string& key) const override;
    void set(const std::string& key, Setting value) override;
    void remove(const std::string& key) override;
    bool flush() override;

private:
    using Settings = std::map<std::string, Setting>;
    static std::optional<Settings> read(const std::string& path);   // nothing where there are some that can't be read
    static std::string write(const Settings& settings);
    void changed();
    void saveChanges(std::stop_token stop);

    std::string _bundlePath, _documentsPath, _cachesPath, _settingsFolder, _settingsPath;
    int _lock = -1;   // the folder of the settings, open
    bool _isTaken = false;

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
