#pragma once

#include "platform/desktop/sandbox/Sandbox.h"

namespace platform {

/// Simulates the chat service. Its links to the game are "ID://request/TYPE" and "ID://response/TYPE/CODE[/ERROR]".
class SandboxChat : public ChatLibrary {
public:
    explicit SandboxChat(const Sandbox& sandbox) : _sandbox(sandbox) {}

    bool registerApp(const std::string& id) override;
    bool send(const Request& request) override;
    bool handleOpenURL(const std::string& url, Delegate& delegate) override;

private:
    const Sandbox& _sandbox;
    std::string _id;
};

}
