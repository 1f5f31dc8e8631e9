#pragma once

#include "platform/Phone.h"
#include "platform/desktop/DesktopRunLoop.h"
#include "platform/desktop/sandbox/SandboxChat.h"
#include "platform/desktop/sandbox/SandboxMicroblog.h"
#include "platform/desktop/sandbox/SandboxPasteboard.h"
#include "platform/desktop/sandbox/SandboxStore.h"
#include "platform/desktop/sandbox/SandboxTessel.h"
#include "script/host/LuaEngine.h"
#include "tests/platform/TemporaryFolder.h"

namespace test {

/// A device with fixed properties, some of which a test can set.
struct System : platform::System {
    Identity identity() const override { return {"Ann's", "Phone OS", "7.1", "Phone", "Telefon", "Phone6,1"}; }
    std::optional<Disk> disk() const override { return Disk{16ull << 30, 1 << 29}; }
    Screen screen() const override { return {568.5f, 320, 2, platform::Orientation::landscapeRight}; }
    Network network() const override { return connection; }
    Battery battery() const override { return {Battery::State::charging, 0.5f}; }
    void showAlert(const std::string& title, const std::string& message, const std::string&) override
    {
        alerts += title + message;
    }
    void keepScreenAwake() override { isAwake = true; }

    Network connection{Network::Route::wifi};
    std::string alerts;
    bool isAwake = false;
};

/// The sandbox services on this device. The game and its documents are in the same folder.
struct Phone : platform::Phone {
    test::System& system() override { return machine; }
    platform::Store& store() override { return sandboxStore; }
    platform::Pasteboard& pasteboard() override { return sandboxPasteboard; }
    platform::Applications& applications() override { return sandboxTessel; }
    platform::ChatLibrary& chat() override { return sandboxChat; }
    platform::MicroblogLibrary& microblog() override { return sandboxMicroblog; }

    /// Runs the event loop until all responses have arrived, including responses to calls that other responses have
    /// caused.
    void settle()
    {
        for (int round = 0; round < 5; ++round) {
            runLoop.post([this] { runLoop.quit(0); });
            runLoop.run();
        }
    }

    const TemporaryFolder folder;
    test::System machine;
    platform::DesktopRunLoop runLoop{true};
    platform::Sandbox sandbox{runLoop, folder.path(), folder.path()};
    platform::SandboxStore sandboxStore{sandbox};
    platform::SandboxPasteboard sandboxPasteboard;
    platform::SandboxTessel sandboxTessel{sandbox, sandboxPasteboard};
    platform::SandboxChat sandboxChat{sandbox};
    platform::SandboxMicroblog sandboxMicroblog{sandbox};
};

/// Runs Lua code. Returns false if an assertion in it fails.
inline bool holds(const std::string& code)
{
    return cc::LuaEngine::getInstance()->getLuaStack().executeString(code.c_str());
}

inline bool contains(const std::string& text, const std::string& part) { return text.find(part) != text.npos; }

}
