#pragma once

#include "platform/desktop/sandbox/Sandbox.h"

namespace platform {

/// The only other application that is installed: it takes from the pasteboard what is shared to Tessel, and answers
/// there as Tessel does.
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
