#include "app/Client.h"

#include <malloc.h>

int main(int argc, char* argv[])
{
    mallopt(M_TRIM_THRESHOLD, 1 << 30);   // software OpenGL takes and gives back large blocks in every frame
    return app::runClient(argc, argv);
}
