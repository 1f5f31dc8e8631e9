#pragma once

#include "app/Config.h"
#include "app/Services.h"
#include "engine/director/Application.h"

namespace app {

/// The game itself: starts the scripts and tells them when the player leaves and returns.
class AppDelegate : public cc::Application {
public:
    explicit AppDelegate(Config config) : _config(std::move(config)) {}

    bool applicationDidFinishLaunching() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;

private:
    Config _config;
    std::optional<Services> _services;
};

}
