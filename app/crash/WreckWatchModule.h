#pragma once

namespace app {

/// Registers `_wreckwatch`, the table through which scripts reach the functions below.
void init_wreck_watch();

// What every later report says, also that of a crash.
void wreckwatch_set_server_info(const char* serverName);
void wreckwatch_set_user_uid(const char* uid);
void wreckwatch_set_user_name(const char* name);

// Always true: a report that can't be sent now is sent at a later launch.
bool wreckwatch_post_script_error(const char* identity, const char* text);   // once in a run for each identity
bool wreckwatch_post_other_error(const char* identity, const char* text);

}
