#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

/// Runs the tests of a module, in the folder tests/.
int main(int argc, char* argv[])
{
    // Also for the clients that tests start. Fontconfig would search for a relative path in /etc/fonts.
    setenv("FONTCONFIG_FILE", std::filesystem::absolute("fonts.conf").c_str(), 1);
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
