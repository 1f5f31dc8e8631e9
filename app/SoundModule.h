#pragma once

namespace app {

/// Gives scripts the sound events as the table `_fmod`. The sound system starts with their first call.
void init_fmod();

}
