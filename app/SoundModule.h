#pragma once

namespace app {

/// Registers the table `_fmod`, with which scripts play sound events. The sound system starts with its first call.
void init_fmod();

}
