#include "app/Client.h"

#include <cstdio>

#include <malloc.h>

int main(int argc, char* argv[])
{
    // Software OpenGL takes and gives back large blocks in every frame. They must not come from the system each time.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    std::setvbuf(stdout, nullptr, _IOLBF, 0);   // what scripts print stays in order with the log, also in a file
    return app::runClient(argc, argv);
}
