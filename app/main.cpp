#include "app/Client.h"
#include "engine/base/Caches.h"

#include <cstdio>

#ifndef __SANITIZE_ADDRESS__   // the sanitizer has its own malloc
#include <mimalloc.h>
#endif

int main(int argc, char* argv[])
{
#ifndef __SANITIZE_ADDRESS__
    // Software OpenGL allocates and frees large blocks in every frame. Keep them for a while, because getting them from
    // the system each time is slow.
    constexpr int milliseconds = 1000;
#if MI_MALLOC_VERSION < 300
    mi_option_set(mi_option_decommit_delay, milliseconds);
#else
    mi_option_set(mi_option_purge_delay, milliseconds);
#endif
    cc::returnMemory = [] { mi_collect(true); };
#endif
    // Keeps the scripts' output and the log in the right order, also in a file.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    return app::runClient(argc, argv);
}
