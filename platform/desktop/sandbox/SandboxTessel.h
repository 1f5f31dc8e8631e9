#pragma once

#include "platform/desktop/sandbox/Sandbox.h"

namespace platform {

/// Simulates Tessel, as the only other application that is installed. It gets shared items through the pasteboard, and
/// puts its reply there as well.
class SandboxTessel : public Applications {
public:
    SandboxTessel(const Sandbox& sandbox, Pasteboard& pasteboard) : _sandbox(sandbox), _pasteboard(pasteboard) {}

    bool canOpenURL(const std::string& url) const override;
    bool openURL(const std::string& url) override;

private:
    void answer(const Dictionary& request);

    const Sandbox& _sandbox;
    Pasteboard& _pasteboard;
};

}
