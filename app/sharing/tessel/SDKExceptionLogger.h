#pragma once

#include "app/Config.h"
#include "app/sharing/tessel/TLObject.h"
#include "engine/base/JobQueue.h"
#include "platform/System.h"

namespace app {

/// Reports to the feedback service why something could not be shared to Tessel, at most once a minute. It sends a
/// comment, and then the image that caused the problem. Without a "feedbackServer", it only logs.
class SDKExceptionLogger {
public:
    SDKExceptionLogger(const Config& config, const platform::System& system) : _config(config), _system(system) {}

    void send(const std::string& reason, const TLObject* related, const std::string& appID, bool fromWap,
        std::time_t now = std::time(nullptr));
    void waitUntilIdle() { _queue.waitUntilIdle(); }

private:
    std::string reportText(const std::string& reason, const TLObject* related, const std::string& appID) const;
    std::string commentForm(const std::string& report, bool fromWap) const;
    void feedBack(const std::string& form, const TLObject::Data& file, std::stop_token stop) const;

    const Config _config;
    const platform::System& _system;
    std::time_t _lastLogTimestamp = 0;
    cc::JobQueue _queue{"FeedBack"};   // the last member, because its thread uses the others
};

}
