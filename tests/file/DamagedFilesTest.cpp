#include "engine/file/PropertyList.h"
#include "platform/linux/LinuxStorage.h"
#include "tests/file/Folders.h"
#include "tests/support/Packing.h"

#include <random>

namespace cc {

class DamagedFilesTest : public Folders {
protected:
    /// Removes, changes or doubles some bytes at random positions.
    std::string damaged(std::string file)
    {
        for (int times = random() % 4; times >= 0; --times) {
            const std::size_t at = random() % (file.size() + 1), size = random() % 50;
            switch (random() % 4) {
            case 0: file.resize(at); break;
            case 1: file.erase(at, size); break;
            case 2: file.insert(at, file.substr(random() % (file.size() + 1), size)); break;
            case 3: file.replace(at, 1, size, char(random())); break;
            }
        }
        return file;
    }

    std::mt19937 random;   // the same numbers in every run
};

/// A reader may reject the files or use valid parts. The sanitisers detect invalid memory access.
TEST_F(DamagedFilesTest, DoNotCrashTheirReaders)
{
    const std::string list = writePropertyList({{"list", ValueVector{1, 2.5, "a & b", true}}, {"map", ValueMap{}}});
    const std::string packed = test::packed(list), cipher = test::signedWith("SIGN", "key", packed);
    XXTEAUtil::getInstance()->setXXTEAKeyAndSign("key", "SIGN");
    testing::internal::CaptureStdout();   // hides the error messages
    testing::internal::CaptureStderr();
    for (int i = 0; i < 200; ++i) {
        for (auto& file :
            {damaged(list), damaged(packed), damaged(cipher), test::signedWith("SIGN", "key", damaged(packed))}) {
            // A new name each time, because replacing a file takes much longer.
            const std::string name = std::to_string(random());
            game.write(name, file);
            files->getValueMapFromFile(name);
        }
        const TemporaryFolder folder;
        folder.write("settings.json", damaged(R"({"score":{"int":1},"name":{"string":"bob"},"volume":{"float":0.5}})"));
        platform::LinuxStorage({.data = folder.path()}).get("score");
    }
    testing::internal::GetCapturedStdout();
    testing::internal::GetCapturedStderr();
    XXTEAUtil::getInstance()->cleanupXXTEAKeyAndSign();
}

}
