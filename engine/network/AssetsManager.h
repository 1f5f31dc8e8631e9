#pragma once

#include "engine/scene/node/Node.h"

#include <functional>
#include <memory>
#include <string>

namespace cc::extension {

class AssetsManagerDelegateProtocol;

/// Keeps the files of a game up to date. If the text of the version file on a server differs from that of the installed
/// version, the updater downloads a zip archive and unpacks it into the storage folder. After each check, this folder
/// comes first in the search paths, also if the server can't be reached. Only after a new installation of the game, the
/// server first has to confirm that this version is still the latest.
class AssetsManager : public Node {
public:
    enum class ErrorCode { CREATE_FILE, NETWORK, NO_NEW_VERSION, UNCOMPRESS };

    explicit AssetsManager(const std::string& packageUrl = {}, const std::string& versionFileUrl = {},
        const std::string& storagePath = {});
    ~AssetsManager() override;
    /// Creates an updater with a delegate that calls these functions. Each of them may be empty.
    static AssetsManager* create(const std::string& packageUrl, const std::string& versionFileUrl,
        const std::string& storagePath, std::function<void(int)> onError = {}, std::function<void(int)> onProgress = {},
        std::function<void()> onSuccess = {});

    void setPackageUrl(const std::string& url) { _packageUrl = url; }
    const std::string& getPackageUrl() const { return _packageUrl; }
    void setVersionFileUrl(const std::string& url) { _versionFileUrl = url; }
    const std::string& getVersionFileUrl() const { return _versionFileUrl; }
    void setStoragePath(const std::string& path);   // an absolute path; the folder is created when it is needed
    const std::string& getStoragePath() const { return _storagePath; }
    void setConnectionTimeout(unsigned seconds) { _connectionTimeout = seconds; }   // 0 for no limit
    unsigned getConnectionTimeout() const { return _connectionTimeout; }
    /// The caller has to keep it alive.
    void setDelegate(AssetsManagerDelegateProtocol* delegate) { _delegate = delegate; }

    std::string getVersion() const;   // the installed version; empty if there is none
    void deleteVersion();

    /// Returns whether the server has another version than the one that is installed. Blocks the game until the server
    /// has replied. If this returns false, the error handler (see setDelegate) is called in a later frame, with 1 if
    /// the version file can't be fetched, or with 2 if there is no new version.
    virtual bool checkUpdate();
    /// Checks in the background whether the server has another version, and installs it. Afterwards, the handler for
    /// success or the one for errors is called (see setDelegate). The errors are 0 if a file can't be written, 1 if a
    /// download has failed, 2 if there is no new version, and 3 if the package can't be unpacked. The updater exists at
    /// least until then.
    virtual void update();
    using Node::update;

    /// Completes an update that was interrupted because the game ended while files were being moved: until then, the
    /// folder has a mix of two versions. Call it at the start, before any file of the game is read.
    static void finishInterrupted();

private:
    struct Update;

    void takeOldNotes() const;
    std::shared_ptr<Update> makeUpdate();
    void report(const Update& update);

    std::string _packageUrl, _versionFileUrl, _storagePath;
    unsigned _connectionTimeout = 0;
    bool _isUpdating = false;
    AssetsManagerDelegateProtocol* _delegate = nullptr;
    std::unique_ptr<AssetsManagerDelegateProtocol> _ownDelegate;
};

/// Is notified of the progress and the result of an update, on the main thread.
class AssetsManagerDelegateProtocol {
public:
    virtual ~AssetsManagerDelegateProtocol() = default;
    virtual void onError(AssetsManager::ErrorCode error) = 0;
    virtual void onProgress(int percent) = 0;   // of the download; not called if the server doesn't send its size
    virtual void onSuccess() = 0;
};

}
