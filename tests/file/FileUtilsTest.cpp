#include "engine/base/Log.h"
#include "tests/file/Folders.h"
#include "tests/support/Packing.h"

#include <minizip/zip.h>

namespace cc {

class FileUtilsTest : public Folders {};

TEST_F(FileUtilsTest, SearchesPathsAndResolutionsInOrder)
{
    files->setSearchPaths({"A", data.path()});
    files->setSearchResolutionsOrder({"hd"});
    EXPECT_EQ(files->getSearchPaths(), (std::vector<std::string>{"A/", data / "", ""}));
    EXPECT_EQ(files->getSearchResolutionsOrder(), (std::vector<std::string>{"hd/", ""}));

    // Each new file has priority over the existing ones.
    for (auto& path : {game / "sub/x.png", data / "sub/x.png", data / "sub/hd/x.png", game / "A/sub/x.png",
             game / "A/sub/hd/x.png"}) {
        std::filesystem::create_directories(std::filesystem::path(path).parent_path());
        std::ofstream(path) << path;
        files->purgeCachedEntries();
        EXPECT_EQ(files->fullPathForFilename("sub/x.png"), path);
        EXPECT_EQ(files->getStringFromFile("sub/x.png"), path);
    }
}

TEST_F(FileUtilsTest, CachesOnlyExistingFiles)
{
    EXPECT_EQ(files->fullPathForFilename("late.txt"), "late.txt");
    EXPECT_FALSE(files->isFileExist("late.txt"));
    game.write("late.txt", "");
    EXPECT_TRUE(files->isFileExist("late.txt"));

    game.write("A/late.txt", "");
    files->addSearchPath("A");
    EXPECT_EQ(files->fullPathForFilename("late.txt"), game / "late.txt");
    files->setSearchPaths({"A"});
    EXPECT_EQ(files->fullPathForFilename("late.txt"), game / "A/late.txt");
}

TEST_F(FileUtilsTest, ReturnsNothingForFoldersAndMissingFiles)
{
    std::filesystem::create_directory(game / "folder");
    mkfifo((game / "pipe").c_str(), 0600);
    for (std::string name : {"", "folder", "folder/", "pipe", "missing", "/missing", "/dev/zero"}) {
        EXPECT_TRUE(files->getDataFromFile(name).isNull()) << name;
        EXPECT_EQ(files->getStringFromFile(name), "") << name;
    }
    EXPECT_FALSE(files->isFileExist(""));
    EXPECT_EQ(files->fullPathForFilename(""), "");
    EXPECT_EQ(files->fullPathForFilename("/missing"), "/missing");
}

TEST_F(FileUtilsTest, MapsFileNamesWithALookupDictionary)
{
    game.write("real.txt", "text");
    auto dictionary = [](int version) {
        return ValueMap{{"metadata", ValueMap{{"version", version}}}, {"filenames", ValueMap{{"alias", "real.txt"}}}};
    };
    ASSERT_TRUE(files->writeToFile(dictionary(2), game / "two.plist"));
    ASSERT_TRUE(files->writeToFile(dictionary(1), game / "one.plist"));
    files->loadFilenameLookupDictionaryFromFile("two.plist");
    files->loadFilenameLookupDictionaryFromFile("missing.plist");
    EXPECT_FALSE(files->isFileExist("alias"));
    files->loadFilenameLookupDictionaryFromFile("one.plist");
    EXPECT_EQ(files->getStringFromFile("alias"), "text");
    EXPECT_EQ(files->fullPathFromRelativeFile("alias", "a/b/c.plist"), "a/b/real.txt");
    EXPECT_EQ(files->fullPathFromRelativeFile("other", "c.plist"), "other");

    game.write("fr.txt", "texte");   // the game changes its language
    files->setFilenameLookupDictionary({{"alias", "fr.txt"}});
    EXPECT_EQ(files->getStringFromFile("alias"), "texte");
}

TEST_F(FileUtilsTest, DecryptsAndDecompressesFiles)
{
    const std::string text = "return 'hello'", cipher = test::signedWith("SIGN", "key", text),
                      both = test::signedWith("SIGN", "key", test::packed(text));
    XXTEAUtil::getInstance()->setXXTEAKeyAndSign("key", "SIGN");
    game.write("plain.lua", text);
    game.write("signed.lua", cipher);
    game.write("packed.lua", both);
    game.write("damaged.lua", both.substr(0, both.size() - 4));
    for (auto* name : {"plain.lua", "signed.lua", "packed.lua"})
        EXPECT_EQ(files->getStringFromFile(name), text) << name;
    EXPECT_EQ(files->getOriginDataFromFile("packed.lua").text(), both);
    EXPECT_TRUE(files->openPlainFile("plain.lua"));
    EXPECT_FALSE(files->openPlainFile("signed.lua")) << "its readers couldn't decrypt it";
    static std::string logged;
    setLogSink([](std::string_view line) { logged += line; });
    EXPECT_TRUE(files->getDataFromFile("damaged.lua").isNull());
    EXPECT_EQ("damaged.lua: damaged, or encrypted with another key\n", logged);
    setLogSink(nullptr);
    XXTEAUtil::getInstance()->cleanupXXTEAKeyAndSign();
}

TEST_F(FileUtilsTest, EndsStringsAtTheFirstNullCharacter)
{
    game.write("text", std::string("ab\0cd", 5));
    EXPECT_EQ(files->getStringFromFile("text"), "ab");
    EXPECT_EQ(files->getDataFromFile("text").getSize(), 5);

    std::ptrdiff_t size;
    unsigned char* bytes = files->getFileData("text", "rb", &size);
    EXPECT_EQ(std::string(bytes, bytes + size), std::string("ab\0cd", 5));
    std::free(bytes);
    EXPECT_FALSE(files->getFileData("missing", "rb", &size));
    EXPECT_EQ(size, 0);
}

TEST_F(FileUtilsTest, ReadsFilesInZipArchives)
{
    const std::string archive = data / "a.zip", text(100000, 'x');
    const zipFile zip = zipOpen(archive.c_str(), APPEND_STATUS_CREATE);
    for (int level : {Z_NO_COMPRESSION, Z_BEST_COMPRESSION}) {
        zipOpenNewFileInZip(
            zip, level ? "small" : "large", nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, level);
        zipWriteInFileInZip(zip, text.data(), text.size());
        zipCloseFileInZip(zip);
    }
    zipClose(zip, nullptr);
    EXPECT_EQ(files->getFileDataFromZip(archive, "small").text(), text);
    EXPECT_EQ(files->getFileDataFromZip(archive, "large").text(), text);
    EXPECT_TRUE(files->getFileDataFromZip(archive, "SMALL").isNull());
    EXPECT_TRUE(files->getFileDataFromZip(data / "none.zip", "small").isNull());

    const std::string whole = data.read("a.zip");
    std::string damaged = whole, boastful = whole;
    damaged[500] ^= 1;   // within the data of the large file
    data.write("damaged.zip", damaged);
    EXPECT_TRUE(files->getFileDataFromZip(data / "damaged.zip", "large").isNull());

    const auto size = boastful.rfind("small") - 46 + 24;   // the size of the small file in the directory of the archive
    boastful.replace(size, 4, "\xFE\xFF\xFF\xFF");
    data.write("boastful.zip", boastful);
    EXPECT_TRUE(files->getFileDataFromZip(data / "boastful.zip", "small").isNull());
}

TEST_F(FileUtilsTest, CopiesFilesOfTheGame)
{
    game.write("a.bin", std::string(5000, 'a'));
    game.write("empty.bin", "");
    const std::string target = files->getWritablePath() + "copy.bin";
    EXPECT_TRUE(files->copyFileInAsset("a.bin", target.c_str()));
    EXPECT_EQ(files->getDataFromFile(target).getSize(), 5000);
    EXPECT_FALSE(files->copyFileInAsset("missing.bin", target.c_str()));
    EXPECT_EQ(files->getDataFromFile(target).getSize(), 5000);
    EXPECT_TRUE(files->copyFileInAsset("empty.bin", target.c_str()));
    EXPECT_TRUE(files->getDataFromFile(target).isNull());
    EXPECT_FALSE(files->copyFileInAsset("a.bin", (data / "no/such/folder").c_str()));
    EXPECT_FALSE(files->copyFileInAsset(nullptr, target.c_str()));
    for (const char* relative : {"copy.bin", ""}) {
        EXPECT_FALSE(files->copyFileInAsset("a.bin", relative));
        EXPECT_FALSE(files->writeToFile({{"number", 1}}, relative));
    }
    EXPECT_EQ(files->fullPathForFilenameInAsset("a.bin"), game / "a.bin");
    EXPECT_EQ(files->fullPathForFilenameInAsset("b.bin"), "");
}

TEST(FileUtils, SearchesTheCurrentFolderWithoutAPlatform)
{
    const TemporaryFolder folder;
    const auto before = std::filesystem::current_path();
    std::filesystem::current_path(folder.path());
    folder.write("a.txt", "text");
    EXPECT_EQ(FileUtils::getInstance()->getStringFromFile("a.txt"), "text");
    std::filesystem::current_path(before);
    FileUtils::destroyInstance();
}

}
