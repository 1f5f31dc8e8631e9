#pragma once

#include "engine/2d/node/Node.h"

#include <functional>
#include <memory>
#include <string>

namespace cc::extension {

class AssetsManagerDelegateProtocol;

/// Keeps the files of a game up to date. Where a server's version file says something else than it did last time, it
/// downloads a zip archive and unpacks it into the storage folder. What is installed there comes first when files are
/// sought, also when no server answers, unless the game itself has changed meanwhile.
class AssetsManager : public Node {
public:
    enum class ErrorCode { CREATE_FILE, NETWORK, NO_NEW_VERSION, UNCOMPRESS };

    explicit AssetsManager(const std::string& packageUrl = {}, const std::string& versionFileUrl = {},
        const std::string& storagePath = {});
    ~AssetsManager() override;
    /// With a delegate that calls these functions, of which any may be empty.
    static AssetsManager* create(const std::string& packageUrl, const std::string& versionFileUrl,
        const std::string& storagePath, std::function<void(int)> onError = {}, std::function<void(int)> onProgress = {},
        std::function<void()> onSuccess = {});

    void setPackageUrl(const std::string& url) { _packageUrl = url; }
    const std::string& getPackageUrl() const { return _packageUrl; }
    void setVersionFileUrl(const std::string& url) { _versionFileUrl = url; }
    const std::string& getVersionFileUrl() const { return _versionFileUrl; }
    void setStoragePath(const std::string& path);   // a full path; the folder is made when it is needed
    const std::string& getStoragePath() const { return _storagePath; }
    void setConnectionTimeout(unsigned seconds) { _connectionTimeout = seconds; }   // 0 for no limit
    unsigned getConnectionTimeout() const { return _connectionTimeout; }
    void setDelegate(AssetsManagerDelegateProtocol* delegate) { _delegate = delegate; }   // does not own it

    std::string getVersion() const;   // that is installed; empty for none
    void deleteVersion();

    /// Whether the server has another version. Blocks while it asks. If not, the delegate hears why in a later frame.
    virtual bool checkUpdate();
    /// Asks the server, and installs another version, in the background. The updater lives until that has ended.
    virtual void update();
    using Node::update;

    /// Where the game ended while the files of an update were moved into place, they would be a mix of two versions. This
    /// moves the others. It has to come before any of them is read.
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

/// Hears on the main thread how an update goes.
class AssetsManagerDelegateProtocol {
public:
    virtual ~AssetsManagerDelegateProtocol() = default;
    virtual void onError(AssetsManager::ErrorCode error) = 0;
    virtual void onProgress(int percent) = 0;   // of the download, if the server tells its size
    virtual void onSuccess() = 0;
};

}
