#pragma once

#include "app/Config.h"
#include "app/Services.h"
#include "engine/director/Application.h"

namespace app {

/// The game itself: starts the scripts and tells them when the player leaves and returns.
class AppDelegate : public cc::Application {
public:
    explicit AppDelegate(Config config) : _config(std::move(config)) {}
    ~AppDelegate() override;

    /// False when the entry script can't be loaded, or neither has a function `init` nor shows a scene.
    bool isPlayable() const { return _isPlayable; }

    bool applicationDidFinishLaunching() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;

private:
    void runEntryScript();
    void expectScene(bool hasInit);

    Config _config;
    bool _isPlayable = true;
    bool _hadMusic = false;   // when the player left; the script may have paused it since
    std::optional<Services> _services;
};

}
