#pragma once

namespace test {

inline constexpr int windowSize = 512;   // of each side, unless the first call asks for more

/// Creates the platform with an off-screen window and its GL context, which all tests of a program share.
void openWindow(int width, int height);

}
