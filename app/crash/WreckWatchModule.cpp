#include "app/crash/WreckWatchModule.h"

#include "app/crash/IOSCrashHandler.h"
#include "script/bind/bind.h"

namespace app {
namespace {

IOSCrashHandler& client() { return *IOSCrashHandler::getInstance(); }

MyPostEntity reportOf(const char* identity, const char* text, const char* extension)
{
    MyPostEntity report = client().getDefaultPostEntity();
    report.params["identify"] = identity;
    report.setFile(report.fileStem() + extension, text);
    return report;
}

// Wrong arguments don't raise an error, because scripts call these functions in their error handlers.
const script::Classes crashReports = {
    /// Sends reports of errors to the crash server. See docs/services.md.
    TABLE(_wreckwatch, {"set_server_info", script::calls<wreckwatch_set_server_info>},
        {"set_user_uid", script::calls<wreckwatch_set_user_uid>},
        {"set_user_name", script::calls<wreckwatch_set_user_name>},
        {"post_script_error", script::calls<wreckwatch_post_script_error>},
        {"post_other_error", script::calls<wreckwatch_post_other_error>})
        .lastCount(),
};

}

void init_wreck_watch() { script::open("_G", crashReports, "crashReports"); }

void wreckwatch_set_server_info(const char* serverName) { client().setParam("server_name", serverName); }

void wreckwatch_set_user_uid(const char* uid) { client().setParam("uid", uid); }

void wreckwatch_set_user_name(const char* name) { client().setParam("username", name); }

bool wreckwatch_post_script_error(const char* identity, const char* text)
{
    client().getNetworkUtils().postScriptError(reportOf(identity, text, ".script"));
    return true;
}

bool wreckwatch_post_other_error(const char* identity, const char* text)
{
    MyPostEntity report = reportOf(identity, text, ".other");
    report.params["error_type"] = "OTHER";
    client().getNetworkUtils().post(std::move(report));
    return true;
}

}
