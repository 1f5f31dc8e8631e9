#include "platform/Phone.h"

#include "platform/desktop/Native.h"
#include "platform/desktop/sandbox/SandboxChat.h"
#include "platform/desktop/sandbox/SandboxMicroblog.h"
#include "platform/desktop/sandbox/SandboxPasteboard.h"
#include "platform/desktop/sandbox/SandboxStore.h"
#include "platform/desktop/sandbox/SandboxTessel.h"

namespace platform {

namespace {

class DesktopPhone : public Phone {
public:
    explicit DesktopPhone(Platform& platform)
        : _system(makeSystem(platform)),
          _sandbox(platform.runLoop(), platform.storage().bundlePath(), platform.storage().documentsPath())
    {}

    System& system() override { return *_system; }
    Store& store() override { return _store; }
    Pasteboard& pasteboard() override { return _pasteboard; }
    Applications& applications() override { return _tessel; }
    ChatLibrary& chat() override { return _chat; }
    MicroblogLibrary& microblog() override { return _microblog; }

private:
    std::unique_ptr<System> _system;
    Sandbox _sandbox;
    SandboxStore _store{_sandbox};
    SandboxPasteboard _pasteboard;
    SandboxTessel _tessel{_sandbox, _pasteboard};
    SandboxChat _chat{_sandbox};
    SandboxMicroblog _microblog{_sandbox};
};

}

std::unique_ptr<Phone> Phone::create(Platform& platform) { return std::make_unique<DesktopPhone>(platform); }

}
