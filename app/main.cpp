#include "app/Client.h"
#include "engine/base/Caches.h"

#include <cstdio>

#ifndef __SANITIZE_ADDRESS__   // which has a malloc of its own
#include <mimalloc.h>
#endif

int main(int argc, char* argv[])
{
#ifndef __SANITIZE_ADDRESS__
    // Software OpenGL takes and gives back large blocks in every frame. They must not come from the system each time.
    constexpr int milliseconds = 1000;
#if MI_MALLOC_VERSION < 300
    mi_option_set(mi_option_decommit_delay, milliseconds);
#else
    mi_option_set(mi_option_purge_delay, milliseconds);
#endif
    cc::returnMemory = [] { mi_collect(true); };
#endif
    std::setvbuf(stdout, nullptr, _IOLBF, 0);   // what scripts print stays in order with the log, also in a file
    return app::runClient(argc, argv);
}
