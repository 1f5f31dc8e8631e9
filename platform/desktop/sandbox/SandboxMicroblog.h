#pragma once

#include "platform/desktop/sandbox/Sandbox.h"

namespace platform {

/// Simulates the microblog service. Its links to the game are "wbKEY://authorized[/TOKEN]" and "wbKEY://sent[/TOKEN]".
class SandboxMicroblog : public MicroblogLibrary {
public:
    explicit SandboxMicroblog(const Sandbox& sandbox) : _sandbox(sandbox) {}

    bool registerApp(const std::string& key) override;
    bool send(const Request& request) override;
    bool handleOpenURL(const std::string& url, const std::function<void(const Response&)>& onResponse) override;

private:
    const Sandbox& _sandbox;
    std::string _scheme;   // with its "://"
};

}
