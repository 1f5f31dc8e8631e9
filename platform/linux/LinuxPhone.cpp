#include "platform/Phone.h"

#include "platform/linux/LinuxSystem.h"
#include "platform/linux/sandbox/SandboxChat.h"
#include "platform/linux/sandbox/SandboxMicroblog.h"
#include "platform/linux/sandbox/SandboxPasteboard.h"
#include "platform/linux/sandbox/SandboxStore.h"
#include "platform/linux/sandbox/SandboxTessel.h"

namespace platform {

namespace {

class LinuxPhone : public Phone {
public:
    explicit LinuxPhone(Platform& platform)
        : _system(platform),
          _sandbox(platform.runLoop(), platform.storage().bundlePath(), platform.storage().documentsPath())
    {}

    System& system() override { return _system; }
    Store& store() override { return _store; }
    Pasteboard& pasteboard() override { return _pasteboard; }
    Applications& applications() override { return _tessel; }
    ChatLibrary& chat() override { return _chat; }
    MicroblogLibrary& microblog() override { return _microblog; }

private:
    LinuxSystem _system;
    Sandbox _sandbox;
    SandboxStore _store{_sandbox};
    SandboxPasteboard _pasteboard;
    SandboxTessel _tessel{_sandbox, _pasteboard};
    SandboxChat _chat{_sandbox};
    SandboxMicroblog _microblog{_sandbox};
};

}

std::unique_ptr<Phone> Phone::create(Platform& platform) { return std::make_unique<LinuxPhone>(platform); }

}
