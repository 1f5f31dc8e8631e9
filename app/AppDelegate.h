#pragma once

#include "app/Config.h"
#include "app/Services.h"
#include "engine/scene/director/Application.h"

namespace app {

/// The application: starts the scripts, and notifies them when it goes to the background and returns.
class AppDelegate : public cc::Application {
public:
    explicit AppDelegate(Config config) : _config(std::move(config)) {}
    ~AppDelegate() override;

    /// False if the entry script can't be loaded, or if it neither has a function `init` nor shows a scene.
    bool isPlayable() const { return _isPlayable; }

    bool applicationDidFinishLaunching() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;

private:
    void runEntryScript();
    void expectScene(bool hasInit);

    Config _config;
    bool _isPlayable = true;
    /// Whether music was playing when the game went to the background. A script may have paused it there.
    bool _hadMusic = false;
    std::optional<Services> _services;
};

}
