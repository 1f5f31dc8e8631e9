#include "tests/support/Window.h"

#include "platform/Platform.h"
#include "tests/platform/TemporaryFolder.h"

#include <algorithm>

#include <malloc.h>

namespace test {

void openWindow(int width, int height)
{
    if (platform::Platform::getInstance()) return;
    mallopt(M_TRIM_THRESHOLD, 1 << 30);   // software GL is several times faster with it
    // By default, the game would be in the build folder, where other programs write, and save in the user's home.
    static const TemporaryFolder game;
    platform::Options options;
    options.game = game.path();
    options.data = game / "data";   // what the player saves isn't a part of the game, even in its folder
    options.offscreen = true;
    options.width = std::max(width, windowSize);
    options.height = std::max(height, windowSize);
    // Never destroyed, because objects with OpenGL resources may be destroyed later.
    platform::Platform::create(options).release();
}

}
