#pragma once

namespace app {

/// Registers `_wreckwatch`, the table with which scripts call the other functions in this file.
void init_wreck_watch();

void wreckwatch_set_server_info(const char* serverName);   // part of all later reports, including crash reports
void wreckwatch_set_user_uid(const char* uid);             // part of all later reports, including crash reports
void wreckwatch_set_user_name(const char* name);           // part of all later reports, including crash reports

// These always return true: a report that can't be sent now is sent at a later launch.
bool wreckwatch_post_script_error(const char* identity, const char* text);   // sends an identity up to twice in a run
bool wreckwatch_post_other_error(const char* identity, const char* text);    // sends a report at each call

}
